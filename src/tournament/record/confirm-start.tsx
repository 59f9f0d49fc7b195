import { useEffect, useEffectEvent } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatAgo, formatDate, formatDateTime } from '@/ui/text/format.ts'
import { useTournament } from './queries.ts'
import { isLive, isOver } from './statuses.ts'

export interface Planned {
  id: string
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

interface PlannedStartProps {
  tournament: Planned
  isMoved: boolean
  onMoved: (start_time: string) => void
}

/** What the question goes by: a colleague may move the start while it is read. */
function PlannedStart({ tournament, isMoved, onMoved }: PlannedStartProps) {
  const { id, name, start_time } = tournament
  // What an earlier screen has left may be older than what the question was asked for.
  const { data, isFetchedAfterMount } = useTournament(id)
  const now = isFetchedAfterMount && data ? data.start_time : start_time
  const isOutdated = Date.parse(now) !== Date.parse(start_time)
  const tell = useEffectEvent(() => onMoved(now))
  useEffect(() => {
    if (isOutdated) tell()
  }, [isOutdated])
  return `«${name}» ${isMoved ? 'только что перенесли' : 'назначен'} на ${formatDateTime(start_time)}. Участники увидят, что игра уже идёт.`
}

/**
 * At its time a tournament starts with one tap, and goes on with one after a pause. The director is asked long before its
 * time, and when it is past for everybody already.
 */
export async function confirmStart(tournament: Planned, isMoved = false): Promise<boolean> {
  const { name, status, start_time, is_forgotten } = tournament
  if (is_forgotten)
    return confirm({
      title: isLive(status) ? 'Продолжить прошедший турнир?' : 'Начать прошедший турнир?',
      text: `«${name}» был назначен на ${formatDateTime(start_time)}. Игроки снова увидят его среди идущих.`,
      action: isLive(status) ? 'Продолжить' : 'Начать',
    })
  // What a colleague has moved to now still begins by nobody's hand but this one.
  if (isLive(status) || isOver(status) || (!isMoved && isDue(tournament, backendNow()))) return true
  const moved = new AbortController()
  const isMeant = await confirm({
    title: 'Начать раньше срока?',
    text: <PlannedStart tournament={tournament} isMoved={isMoved} onMoved={(time) => moved.abort(time)} />,
    action: 'Начать сейчас',
    signal: moved.signal,
  })
  const { aborted: isOutdated, reason } = moved.signal
  return isOutdated ? confirmStart({ ...tournament, start_time: reason }, true) : isMeant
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
