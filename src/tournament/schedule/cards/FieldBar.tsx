/*
 * Draws how full a tournament is as a coloured bar, with the seat count as its spoken label.
 */
import { Progress } from '@mantine/core'
import { formatField } from '../facts.ts'
import type { ListedTournament } from '../queries.ts'

const NEARLY_FULL = 90
const QUICKLY_FILLED = 70

interface FieldBarProps {
  tournament: ListedTournament
  /** Also tells which tournaments fill quickly. */
  isDetailed?: boolean
}

/** How full the field is; nothing without a limit. */
export function FieldBar({ tournament, isDetailed }: FieldBarProps) {
  const { max_players, counts } = tournament
  // A limit of zero or null leaves here, so the division below has a real divisor.
  if (!max_players) return null
  // 45 of 50 gives 90, which is already red; 35 of 50 gives 70, amber if `isDetailed`. Entries
  // above the limit stay at 100.
  const share = Math.min(100, (100 * counts.entries) / max_players)
  return (
    <Progress
      value={share}
      size="sm"
      color={share >= NEARLY_FULL ? 'danger' : isDetailed && share >= QUICKLY_FILLED ? 'warning' : 'accent'}
      aria-label={`Занято мест: ${formatField(tournament)}`}
    />
  )
}
