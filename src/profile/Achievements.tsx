/*
 * Draws the card of achievements: an overall bar for how many are unlocked, then a row for each
 * with its own progress bar. While the list is undefined it counts as empty, so the card reads 0
 * of 0 with an empty bar.
 */
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './Achievements.module.css'
import type { Achievement } from './achievements.ts'

/** What the player has achieved, and how far the rest is. */
export function Achievements({ achievements = [] }: { achievements: Achievement[] | undefined }) {
  const unlocked = achievements.filter((one) => one.unlocked).length
  return (
    <Card title="Достижения" caption={`Открыто ${unlocked} из ${achievements.length}`}>
      <Bar value={unlocked} max={achievements.length} />
      <ul className={classes.list}>
        {achievements.map(({ id, icon, title, description, progress, maxProgress, ...one }) => (
          <li key={id} data-locked={!one.unlocked || undefined}>
            <span className={classes.icon} aria-hidden>
              {one.unlocked ? icon : '🔒'}
            </span>
            <b>{title}</b>
            {description && <p>{description}</p>}
            <Bar value={progress} max={maxProgress} />
            <small>
              {progress}/{maxProgress}
            </small>
          </li>
        ))}
      </ul>
    </Card>
  )
}

/**
 * Hidden from screen readers, as the same numbers stand in text beside it. A `max` of 0 gives a
 * width of 0 instead of NaN%; 3 of 12 gives 25%.
 */
const Bar = ({ value, max }: { value: number; max: number }) => (
  <span className={classes.bar} aria-hidden>
    <i style={{ width: max ? `${(100 * value) / max}%` : 0 }} />
  </span>
)
