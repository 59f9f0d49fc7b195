/*
 * Shows a table's status as a badge.
 */
import { Badge } from '@mantine/core'
import type { ConsoleTableRow } from '../queries.ts'

/**
 * A status without an entry is shown as stored.
 */
export const TABLE_STATUSES: Record<string, string> = { playing: 'Игра', waiting: 'Ожидание' }

export function TableStatus({ table: { status, closed_at } }: { table: ConsoleTableRow }) {
  // Comes first, since a closed table may still be playing its last hand.
  if (closed_at) return <Badge color="danger">Удалится после раздачи</Badge>
  return <Badge color={status === 'playing' ? 'live' : 'gray'}>{TABLE_STATUSES[status] ?? status}</Badge>
}
