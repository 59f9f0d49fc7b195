/*
 * Turns a tournament's status into a coloured badge, with a moving dot where play is on or about
 * to begin. One table holds wording, colour and movement, and both the badge and `statusLabel`
 * read it.
 */
import { Badge } from '@mantine/core'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import type { TournamentStatus } from './online-entry.ts'

/**
 * The Record type asks for every status, so a new one doesn't compile until it has its entry here.
 */
const LABELS: Record<TournamentStatus, [label: string, color: string, isMoving?: true]> = {
  registration: ['Регистрация', 'accent'],
  late_registration: ['Поздняя рег.', 'warning'],
  starting: ['Запуск', 'live', true],
  running: ['Идёт игра', 'live', true],
  break: ['Перерыв', 'warning'],
  paused: ['Пауза', 'warning'],
  hand_for_hand: ['Hand-for-Hand', 'live', true],
  final_table: ['Финальный стол', 'live', true],
  completed: ['Завершён', 'gray'],
  finished: ['Завершён', 'gray'],
  cancelled: ['Отменён', 'gray'],
}

export const statusLabel = (status: TournamentStatus) => LABELS[status][0]

interface OnlineStatusBadgeProps {
  status: TournamentStatus
  /** In place of the usual one. */
  label?: string
}

export function OnlineStatusBadge({ status, label }: OnlineStatusBadgeProps) {
  // Only the wording can be replaced by `label`; colour and dot still follow the status.
  const [usual, color, isMoving] = LABELS[status]
  return (
    <Badge miw="max-content" color={color} leftSection={isMoving && <LiveDot />}>
      {label ?? usual}
    </Badge>
  )
}
