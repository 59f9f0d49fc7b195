import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import type { ProfileResult } from '../queries.ts'
import classes from './RecentForm.module.css'

const SHOWN = 5

/** The newest results from left to right: places, and what they brought. Games that are still to come are left open. */
export function RecentForm({ results }: { results: ProfileResult[] }) {
  const shown = results.slice(0, SHOWN)
  const open = Array.from({ length: SHOWN - shown.length }, (_, index) => index)
  return (
    <ol className={classes.form}>
      {shown.map(({ id, position, elo_change, knockouts_count, tournament_name }) => (
        <li key={id} title={tournament_name}>
          <PlaceBadge place={position} />
          <span data-trend={Math.sign(elo_change)}>
            {elo_change >= 0 && '+'}
            {formatNumber(elo_change)}
          </span>
          {knockouts_count > 0 && <small>🥊{knockouts_count}</small>}
        </li>
      ))}
      {open.map((index) => (
        <li key={index} aria-hidden>
          <span className={classes.open}>—</span>—
        </li>
      ))}
    </ol>
  )
}
