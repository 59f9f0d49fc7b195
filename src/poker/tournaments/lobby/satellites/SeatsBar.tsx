/*
 * Shows the share of taken seats as a progress bar that changes color when the field is nearly
 * full.
 */
import { Progress } from '@mantine/core'
import { formatField } from '../../facts.ts'
import type { ListedTournament } from '../../queries.ts'

const NEARLY_FULL = 90

/** How full the field is. */
export function SeatsBar({ tournament }: { tournament: ListedTournament }) {
  // 45 entries of 50 give 90, which already turns the bar to danger; 55 of 50 would give 110 and
  // are capped at 100.
  const share = Math.min(100, (100 * tournament.entry_count) / tournament.max_players)
  return (
    <Progress
      value={share}
      size="sm"
      color={share >= NEARLY_FULL ? 'danger' : 'accent'}
      aria-label={`Занято мест: ${formatField(tournament)}`}
    />
  )
}
