export const TOURNAMENT_STATUS_LABELS: Record<string, string> = {
  scheduled: 'Запланирован',
  upcoming: 'Запланирован',
  registration: 'Регистрация',
  running: 'Идёт',
  active: 'Идёт',
  paused: 'Пауза',
  finished: 'Завершён',
  completed: 'Завершён',
  cancelled: 'Отменён',
}

/** One colour for each status, in badges as in a calendar's dots. */
export const TOURNAMENT_STATUS_DOT_COLORS: Record<string, string> = {
  scheduled: '#60a5fa',
  upcoming: '#60a5fa',
  registration: 'var(--accent)',
  running: 'var(--live)',
  active: 'var(--live)',
  paused: 'var(--warning)',
  finished: 'var(--text-quiet)',
  completed: 'var(--text-quiet)',
  cancelled: 'var(--text-quiet)',
}

/** Both words mean the same: ending a tournament with its results stores the first, ending it alone the second. */
const FINISHED_STATUSES = ['finished', 'completed'] as const

export const isFinished = (status: string) => FINISHED_STATUSES.some((finished) => finished === status)

/** Finished or called off: nothing is played any more. */
export const isOver = (status: string) => isFinished(status) || status === 'cancelled'

const AHEAD_STATUSES = ['scheduled', 'upcoming', 'registration'] as const
export const LIVE_STATUSES = ['running', 'active', 'paused'] as const

/** Play has yet to begin. */
export const isAhead = (status: string) => AHEAD_STATUSES.some((ahead) => ahead === status)

/** Players enter themselves, unless the director has closed registration. The database asks alike (`app.takes_entries`). */
export const takesEntries = ({ status, registration_open }: { status: string; registration_open: boolean }) =>
  registration_open || status === 'scheduled' || status === 'upcoming'

/** Play has begun and isn't over, whether the clock runs or not. */
export const isLive = (status: string) => LIVE_STATUSES.some((live) => live === status)

/** Play goes on: its director has not paused the tournament. The clock alone may stand for a moment. */
export const isUnderWay = (status: string) => isLive(status) && status !== 'paused'

/**
 * Ahead or being played, for filters that also find drafts and tournaments that their club forgot to end. Lists of what
 * players may enter ask for `is_current`.
 */
export const OPEN_STATUSES = [...AHEAD_STATUSES, ...LIVE_STATUSES]
