/*
 * Lays out the counts it is given as labelled figures and works out one more, the time until the
 * next break. The counts arrive ready from the parent, while UntilBreak reads the clock on its
 * own, so a tick need not redraw the other figures.
 */
import type { ReactNode } from 'react'
import { AnimatedNumber } from '@/ui/figures/AnimatedNumber.tsx'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { clockText, findNextBreak } from '../levels.ts'
import type { countTournament } from '../statistics.ts'
import { useClock } from '../use-clock.ts'
import { useLevel } from '../use-level.ts'
import classes from './FullscreenFigures.module.css'
import { TrendIndicator } from './TrendIndicator.tsx'

interface FullscreenFiguresProps {
  clock: RunningClock
  counts: ReturnType<typeof countTournament>
}

/** The field, its chips and its prize in one row. */
export const FullscreenFigures = ({ clock, counts }: FullscreenFiguresProps) => (
  <dl className={classes.figures}>
    <Figure label="Игроки">
      <AnimatedNumber value={counts.activePlayers} />
    </Figure>
    <Figure label="Призовой фонд RPS">
      <AnimatedNumber value={counts.rpsPool} duration={800} suffix=" RPS" />
    </Figure>
    <Figure label="Фишки в игре">
      <AnimatedNumber value={counts.totalChips} duration={600} />
    </Figure>
    <Figure
      label={
        <>
          Средний стек <TrendIndicator currentValue={counts.averageStack} />
        </>
      }
    >
      <AnimatedNumber value={counts.averageStack} duration={600} />
    </Figure>
    <Figure label="Re-entry / Доп.">
      {counts.totalReentries} / {counts.totalAdditionalSets}
    </Figure>
    <Figure label="До перерыва">
      <UntilBreak clock={clock} />
    </Figure>
  </dl>
)

/**
 * label is a node and not a string, since the average stack puts its trend arrow beside the words.
 */
const Figure = ({ label, children }: { label: ReactNode; children: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
)

function UntilBreak({ clock }: { clock: RunningClock }) {
  const { levels, number, isBreak } = useLevel(clock)
  const seconds = useClock(clock, ({ currentTime }) => currentTime)
  const next = findNextBreak(levels, number, seconds)
  // Stands after the hooks above, because React needs them called in the same order on each
  // render, during a break or not.
  if (isBreak) return 'СЕЙЧАС'
  // A break ahead gives the time and the number of levels to it. A list that has levels but no
  // further break gives ∞, and an empty list is shown as still loading.
  const [figure, note] = next
    ? [clockText(next.seconds), `(${next.levelsUntilBreak} ур.)`]
    : levels.length
      ? ['∞', 'нет перерывов']
      : ['Загрузка...', 'структуры блайндов']
  return (
    <span className="figures">
      {figure} <small>{note}</small>
    </span>
  )
}
