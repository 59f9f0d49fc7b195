export const TOURNAMENT_STATUS_LABELS: Record<string, string> = {
  scheduled: 'Запланирован',
  registration: 'Регистрация',
  running: 'Идёт',
  paused: 'Пауза',
  finished: 'Завершён',
  completed: 'Завершён',
  cancelled: 'Отменён',
}

/** Marks a tournament's status in a calendar, where there is no room for words. */
export const TOURNAMENT_STATUS_DOT_COLORS: Record<string, string> = {
  scheduled: '#3b82f6',
  registration: 'var(--warning)',
  running: 'var(--live)',
  paused: '#fb923c',
  finished: 'color-mix(in srgb, var(--text-quiet) 50%, transparent)',
  completed: 'color-mix(in srgb, var(--text-quiet) 50%, transparent)',
}

/** The club's finish and the platform's leave different words for the same thing. */
const FINISHED_STATUSES = ['finished', 'completed'] as const

export const isFinished = (status: string) => FINISHED_STATUSES.some((finished) => finished === status)

/** Finished or called off: nothing is played any more. */
export const isOver = (status: string) => isFinished(status) || status === 'cancelled'

/** Play has begun and isn't over, whether the clock runs or not. */
export const isLive = (status: string) => status === 'running' || status === 'paused'
