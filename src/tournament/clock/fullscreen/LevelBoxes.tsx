/*
 * Shows two boxes side by side, the current blinds and the next ones, both from useLevel. During a
 * break the current box has dashes. The next box names a coming break; otherwise it shows the next
 * level's blinds, or projected ones when the structure has been read and ends here.
 */
import type { ClockLevel } from '../clock.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { projectBlinds } from '../levels.ts'
import { useLevel } from '../use-level.ts'
import classes from './LevelBoxes.module.css'

type Blinds = Pick<ClockLevel, 'small_blind' | 'big_blind'> & { ante?: number }

/** The blinds that are played, beside those to come. */
export function LevelBoxes({ clock }: { clock: RunningClock }) {
  const { blinds, ante, isBreak, next, isStructureRead } = useLevel(clock)
  return (
    <div className={classes.boxes}>
      <section>
        <h2>ТЕКУЩИЙ УРОВЕНЬ</h2>
        <BlindFigures blinds={isBreak ? null : { ...blinds, ante }} />
      </section>
      <section data-next>
        <h2>{isBreak ? 'ПОСЛЕ ПЕРЕРЫВА' : next?.is_break ? 'ПЕРЕРЫВ' : 'СЛЕДУЮЩИЙ УРОВЕНЬ'}</h2>
        {next?.is_break ? (
          <strong className={classes.pause}>ПЕРЕРЫВ</strong>
        ) : (
          <BlindFigures blinds={isStructureRead ? (next ?? projectBlinds(blinds, 2)) : null} />
        )}
      </section>
    </div>
  )
}

/**
 * Null blinds keep both rows and show dashes. The ante's row is left out when the ante is 0 or
 * missing.
 */
const BlindFigures = ({ blinds }: { blinds: Blinds | null }) => (
  <dl>
    <BlindFigure label="МАЛЫЙ БЛАЙНД" value={blinds?.small_blind} />
    <BlindFigure label="БОЛЬШОЙ БЛАЙНД" value={blinds?.big_blind} />
    {Boolean(blinds?.ante) && <BlindFigure label="АНТЕ" value={blinds?.ante} />}
  </dl>
)

/**
 * Only a missing value becomes a dash; a blind of 0 is shown as 0.
 */
const BlindFigure = ({ label, value }: { label: string; value: number | undefined }) => (
  <div>
    <dt>{label}</dt>
    <dd className="display">{value ?? '—'}</dd>
  </div>
)
