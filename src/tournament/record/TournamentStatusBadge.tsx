import { Badge, type BadgeProps } from '@mantine/core'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { TOURNAMENT_STATUS_DOT_COLORS, TOURNAMENT_STATUS_LABELS } from './statuses.ts'

interface TournamentStatusBadgeProps extends Pick<BadgeProps, 'size'> {
  status: string
  /** In place of the usual word; the colour stays. */
  children?: string
}

/** Where a tournament stands, readable at a glance and the same on every screen. */
export const TournamentStatusBadge = ({ status, size, children }: TournamentStatusBadgeProps) => (
  <Badge
    size={size}
    color={TOURNAMENT_STATUS_DOT_COLORS[status] ?? 'gray'}
    leftSection={status === 'running' && <LiveDot />}
    style={{ flex: 'none' }}
  >
    {children ?? (status === 'running' ? 'LIVE' : (TOURNAMENT_STATUS_LABELS[status] ?? status))}
  </Badge>
)
