import { sum } from '@/core/sum.ts'
import { isAhead, isLive } from '@/tournament/record/statuses.ts'

/** What the database counts over all of a club's past. */
export interface ClubCounts {
  tournaments: number
  finished: number
  running: number
  scheduled: number
  members: number
  results: number
  points: number
  /** One figure for each of the last seven days, today's last. */
  finished_by_day: number[]
  results_by_day: number[]
}

const DAYS_SHOWN = 7

/** The local midnights at which the last seven days began. */
export const startsOfDays = (now: Date) =>
  Array.from(
    { length: DAYS_SHOWN },
    (_, day) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - DAYS_SHOWN + 1 + day),
  )

/** How much life there is in a club, from 0 to 100. */
export function healthScore(figures: ClubCounts, isLive: boolean): number {
  const signs: [boolean, number][] = [
    [figures.tournaments > 0, 20],
    [figures.finished > 3, 15],
    [figures.running > 0, 20],
    [figures.results > 10, 15],
    [figures.points > 100, 10],
    [figures.members > 3, 10],
    [isLive, 10],
  ]
  return sum(signs.map(([holds, points]) => (holds ? points : 0)))
}

/** How the club's tournaments stand, without the kinds that there are none of. */
export function countByStatus({ tournaments, finished, running, scheduled }: ClubCounts) {
  const kinds = [
    { name: 'Завершены', value: finished },
    { name: 'Идут', value: running },
    { name: 'Запланированы', value: scheduled },
    { name: 'Другие', value: tournaments - finished - running - scheduled },
  ]
  return kinds.filter(({ value }) => value > 0)
}

interface OpenTournament {
  status: string
  counts: { entries: number; playing: number; rps_pool: number }
}

/** What is going on now and what comes next, out of the tournaments that are not over. */
export function summarize<T extends OpenTournament>(tournaments: readonly T[]) {
  const running = tournaments.filter(({ status }) => isLive(status))
  return {
    running,
    toCome: tournaments.filter(({ status }) => isAhead(status)),
    playing: sum(running.map(({ counts }) => counts.playing)),
    entries: sum(tournaments.map(({ counts }) => counts.entries)),
    points: sum(tournaments.map(({ counts }) => counts.rps_pool)),
  }
}
