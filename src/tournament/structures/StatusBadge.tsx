/*
 * Shows a tournament status as a coloured badge. A running one gets a dot and the word LIVE; a
 * status without a label is shown as its raw value.
 */
import { Badge } from '@mantine/core'
import { LiveDot } from '@/ui/LiveDot.tsx'
import { TOURNAMENT_STATUS_LABELS } from '../record/statuses.ts'

/**
 * A status not listed here gets no colour and the neutral "default" variant.
 */
const COLORS: Record<string, string> = { running: 'live', registration: 'accent', paused: 'warning' }

/** Where a tournament stands, readable at a glance: a running one is live. */
export function StatusBadge({ status }: { status: string }) {
  const isRunning = status === 'running'
  return (
    <Badge
      variant={COLORS[status] ? 'light' : 'default'}
      size="lg"
      color={COLORS[status]}
      leftSection={isRunning && <LiveDot />}
      style={{ flex: 'none' }}
    >
      {isRunning ? 'LIVE' : (TOURNAMENT_STATUS_LABELS[status] ?? status)}
    </Badge>
  )
}
