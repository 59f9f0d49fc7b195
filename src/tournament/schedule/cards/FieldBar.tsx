import { Progress } from '@mantine/core'
import { isAhead } from '../../record/statuses.ts'
import { formatField } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'

const NEARLY_FULL = 90

/** How full the field is, while people enter; nothing without a limit. */
export function FieldBar({ tournament }: { tournament: ListedTournament }) {
  const { max_players, counts, status } = tournament
  if (!max_players || !isAhead(status)) return null
  const share = Math.min(100, (100 * counts.entries) / max_players)
  return (
    <Progress
      value={share}
      size="sm"
      color={share >= NEARLY_FULL ? 'danger' : 'accent'}
      aria-label={`Занято мест: ${formatField(tournament)}`}
    />
  )
}
