import { backendNow } from '@/core/backend/backend-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatAgo, formatDate, formatDateTime } from '@/ui/text/format.ts'
import { isLive, isOver } from './statuses.ts'

export interface Planned {
  name: string
  status: string
  start_time: string
  is_forgotten: boolean
}

const HOUR_MS = 3_600_000
/** Doors open before the first cards are dealt; what begins later than this may be another tournament of the day. */
const SOON_MS = 2 * HOUR_MS

/** Its time has nearly come, or gone by. */
export const isDue = ({ start_time }: Pick<Planned, 'start_time'>, now: number) =>
  Date.parse(start_time) - now < SOON_MS

/**
 * At its time a tournament starts with one tap, and goes on with one after a pause. The director is asked long before its
 * time, and when it is past for everybody already.
 */
export async function confirmStart({ name, status, start_time, is_forgotten }: Planned): Promise<boolean> {
  const start = formatDateTime(start_time)
  if (is_forgotten)
    return confirm({
      title: isLive(status) ? 'Продолжить прошедший турнир?' : 'Начать прошедший турнир?',
      text: `«${name}» был назначен на ${start}. Игроки снова увидят его среди идущих.`,
      action: isLive(status) ? 'Продолжить' : 'Начать',
    })
  if (isLive(status) || isOver(status) || isDue({ start_time }, backendNow())) return true
  return confirm({
    title: 'Начать раньше срока?',
    text: `«${name}» назначен на ${start}. Участники увидят, что игра уже идёт.`,
    action: 'Начать сейчас',
  })
}

/** Asked from afar, where play may have gone on for a while, or have begun while the finger was on its way to something else. */
export const confirmStartBack = ({ name }: Pick<Planned, 'name'>) =>
  confirm({
    title: 'Отменить старт?',
    text: `«${name}» снова будет ждать начала, часы вернутся к первому уровню.`,
    action: 'Отменить старт',
    refusal: 'Играть дальше',
    danger: true,
  })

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
