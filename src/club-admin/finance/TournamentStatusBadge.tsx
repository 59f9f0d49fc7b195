import { Badge } from '@mantine/core'
import { TOURNAMENT_STATUS_DOT_COLORS, TOURNAMENT_STATUS_LABELS } from '@/tournament/record/statuses.ts'

/** Whatever is neither known nor over is still to come. */
const known = (status: string) => (status in TOURNAMENT_STATUS_DOT_COLORS ? status : 'scheduled')

export const TournamentStatusBadge = ({ status }: { status: string }) => (
  <Badge variant="dot" color={TOURNAMENT_STATUS_DOT_COLORS[known(status)]}>
    {TOURNAMENT_STATUS_LABELS[known(status)]}
  </Badge>
)
