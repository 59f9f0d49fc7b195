import { entrantName } from '../../../tournaments/play/entrant-name.ts'
import { formatPaid } from '../../../tournaments/prizes.ts'
import type { OnlineEntry } from '../../../tournaments/queries.ts'
import tv from './Tv.module.css'
import { TvPlace } from './TvPlace.tsx'
import classes from './TvResult.module.css'

const SHOWN_PLACES = 6

/** Stays on the wall when the last hand has been played. */
export function TvResult({ name, entries }: { name: string; entries: readonly OnlineEntry[] }) {
  const placed = entries
    .filter(({ finish_position: place }) => place !== null && place <= SHOWN_PLACES)
    .sort((one, other) => (one.finish_position ?? 0) - (other.finish_position ?? 0))
  const [winner, ...others] = placed
  return (
    <div className={`${tv.screen} ${classes.result}`}>
      <p>{name} · турнир завершён</p>
      {winner && <h2>{entrantName(winner)}</h2>}
      {winner && winner.prize_amount > 0 && (
        <strong className="display">{formatPaid(winner.prize_amount)}</strong>
      )}
      <ol>
        {others.map((entry) => (
          <li key={entry.id}>
            <TvPlace place={entry.finish_position} />
            <span>{entrantName(entry)}</span>
            {entry.prize_amount > 0 && <b>{formatPaid(entry.prize_amount)}</b>}
          </li>
        ))}
      </ol>
    </div>
  )
}
