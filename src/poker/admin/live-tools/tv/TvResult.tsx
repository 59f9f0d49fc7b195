/*
 * Shows the final standing: the best placed entry as a heading with what it won, the following
 * places as a list beneath.
 */
import { entrantName } from '../../../tournaments/play/entrant-name.ts'
import { formatWon } from '../../../tournaments/prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../../tournaments/queries.ts'
import tv from './Tv.module.css'
import { TvPlace } from './TvPlace.tsx'
import classes from './TvResult.module.css'

const SHOWN_PLACES = 6

interface TvResultProps {
  tournament: OnlineTournament
  entries: readonly OnlineEntry[]
}

/** What the television shows after the last hand. */
export function TvResult({ tournament, entries }: TvResultProps) {
  // filter returns a new array, so sorting it leaves the caller's entries in their order. Entries
  // without a place are gone by then, and the ?? 0 only satisfies the type.
  const placed = entries
    .filter(({ finish_position: place }) => place !== null && place <= SHOWN_PLACES)
    .sort((one, other) => (one.finish_position ?? 0) - (other.finish_position ?? 0))
  // With nobody placed, winner is undefined and both the name and the prize are left out.
  const [winner, ...others] = placed
  return (
    <div className={`${tv.screen} ${classes.result}`}>
      <p>{tournament.name} · турнир завершён</p>
      {winner && <h2>{entrantName(winner)}</h2>}
      {winner && <strong className="display">{formatWon(tournament, winner)}</strong>}
      <ol>
        {others.map((entry) => (
          <li key={entry.id}>
            <TvPlace place={entry.finish_position} />
            <span>{entrantName(entry)}</span>
            <b>{formatWon(tournament, entry)}</b>
          </li>
        ))}
      </ol>
    </div>
  )
}
