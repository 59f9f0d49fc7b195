import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { isLive, isOver } from './statuses.ts'

export interface Planned {
  name: string
  status: string
  start_time: string
}

/** Its day has come, or gone by. */
export const isDue = ({ start_time }: Pick<Planned, 'start_time'>, now = new Date()) =>
  Date.parse(start_time) < new Date(now).setHours(24, 0, 0, 0)

/** On its own day a tournament starts with one tap; before that the director is asked. True also once it has begun. */
export const confirmStart = async ({ name, status, start_time }: Planned) =>
  isLive(status) ||
  isOver(status) ||
  isDue({ start_time }) ||
  confirm({
    title: 'Начать раньше срока?',
    text: `«${name}» назначен на ${formatDateTime(start_time)}. Участники увидят, что игра уже идёт.`,
    action: 'Начать сейчас',
  })
