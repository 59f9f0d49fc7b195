import { backendNow } from '@/core/backend/backend-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatAgo, formatDate, formatDateTime } from '@/ui/text/format.ts'
import { isLive, isOver } from './statuses.ts'

export interface Planned {
  name: string
  status: string
  start_time: string
}

/** Its day has come, or gone by. */
export const isDue = ({ start_time }: Pick<Planned, 'start_time'>, now: number) =>
  Date.parse(start_time) < new Date(now).setHours(24, 0, 0, 0)

/** On its own day a tournament starts with one tap; before that the director is asked. True also once it has begun. */
export const confirmStart = async ({ name, status, start_time }: Planned) =>
  isLive(status) ||
  isOver(status) ||
  isDue({ start_time }, backendNow()) ||
  confirm({
    title: 'Начать раньше срока?',
    text: `«${name}» назначен на ${formatDateTime(start_time)}. Участники увидят, что игра уже идёт.`,
    action: 'Начать сейчас',
  })

const HOUR_MS = 3_600_000
const LONGEST_DELAY_MS = 12 * HOUR_MS
const FARTHEST_PLAN_MS = 300 * 24 * HOUR_MS

/** Around New Year people type the wrong one, and players are told of an evening that is long over. True once it is meant. */
export async function confirmDate(
  { name, start_time }: Pick<Planned, 'name' | 'start_time'>,
  action: string,
) {
  const ahead = Date.parse(start_time) - backendNow()
  if (ahead > -LONGEST_DELAY_MS && ahead < FARTHEST_PLAN_MS) return true
  return confirm({
    title: 'Дата верна?',
    text: `Начало «${name}» — ${formatDate(start_time)}, это ${formatAgo(start_time)}.`,
    action,
  })
}
