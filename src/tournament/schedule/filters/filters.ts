import dayjs from 'dayjs'
import { sum } from '@/core/sum.ts'
import { toDateKey } from '@/ui/calendar/month.ts'
import { isFound } from '@/ui/lists/search.ts'
import { isLive } from '../../record/statuses.ts'

interface Listed {
  id: string
  name: string
  status: string
  start_time: string
  clan_id: string | null
  tournament_format: string | null
  counts: { entries: number }
}

export interface ScheduleFilter {
  /** Only where the person has entered. */
  isMine: boolean
  /** One format, or all. */
  format: string | null
  /** One club, or all; undefined where the page doesn't tell clubs apart. */
  clubId?: string | null
  /** Words of a tournament's name. */
  sought?: string
}

export const filterTournaments = <T extends Listed>(
  tournaments: readonly T[],
  { isMine, format, clubId, sought = '' }: ScheduleFilter,
  own: ReadonlySet<string>,
) =>
  tournaments.filter(
    (one) =>
      (!isMine || own.has(one.id)) &&
      (format === null || one.tournament_format === format) &&
      (!clubId || one.clan_id === clubId) &&
      isFound(sought, one.name),
  )

/** The formats that are played, in the order in which they first appear. */
export const formatsOf = (tournaments: readonly Pick<Listed, 'tournament_format'>[]) => [
  ...new Set(tournaments.flatMap(({ tournament_format }) => tournament_format || [])),
]

/** The clubs that play, in the order in which they first appear. */
export const clubsOf = <Club extends { id: string }>(tournaments: readonly { club: Club | null }[]) => [
  ...new Map(tournaments.flatMap(({ club }) => (club ? [[club.id, club] as const] : []))).values(),
]

/** What is being played, what takes entries, and what else is announced. */
export const groupByState = <T extends Listed>(tournaments: readonly T[]) =>
  [
    { title: 'Идут сейчас', isLive: true, rows: tournaments.filter(({ status }) => isLive(status)) },
    { title: 'Открыта регистрация', rows: tournaments.filter(({ status }) => status === 'registration') },
    {
      title: 'Запланированные',
      rows: tournaments.filter(({ status }) => !isLive(status) && status !== 'registration'),
    },
  ].filter(({ rows }) => rows.length)

/** The day on this device's clock: a game after midnight belongs to the day that has begun. */
export const dayOf = ({ start_time }: Pick<Listed, 'start_time'>) => toDateKey(dayjs(start_time))

export const countEntrants = (tournaments: readonly Pick<Listed, 'counts'>[]) =>
  sum(tournaments.map(({ counts }) => counts.entries))
