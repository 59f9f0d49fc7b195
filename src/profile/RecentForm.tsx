/*
 * Shows the first few results as a row of places with the rating gained or lost, relying on the
 * caller's newest-first order.
 */
import { formatNumber } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import type { ProfileResult } from './queries.ts'
import classes from './RecentForm.module.css'

/**
 * A shorter list just gives fewer items. A change of 0 gets a plus sign but no `data-gain`.
 */
const SHOWN = 5

/** The newest results from left to right: places, and what they brought. */
export const RecentForm = ({ results }: { results: ProfileResult[] }) => (
  <ol className={classes.form}>
    {results.slice(0, SHOWN).map(({ id, position, elo_change, knockouts_count, tournament_name }) => (
      <li key={id} title={tournament_name}>
        <PlaceBadge place={position} />
        <span data-gain={elo_change > 0 || undefined}>
          {elo_change >= 0 && '+'}
          {formatNumber(elo_change)}
        </span>
        {knockouts_count > 0 && <small>🥊{knockouts_count}</small>}
      </li>
    ))}
  </ol>
)
