import { isAhead, isLive, isOver, takesEntries } from './statuses.ts'

interface Dated {
  status: string
  start_time: string
}

/** Nothing begins by itself later than that. */
const LATEST_START_MS = 3_600_000

/**
 * It is the next to be played, or should have begun just now and still takes entries. What was played early isn't. Lists that the
 * database shortens ask it the same (`is_to_come`).
 */
export const isToCome = (tournament: Dated & { registration_open: boolean }, now: number) =>
  isAhead(tournament.status) &&
  Date.parse(tournament.start_time) > now - (takesEntries(tournament) ? LATEST_START_MS : 0)

interface Played {
  status: string
  /** Lists that leave out what their clubs have never ended don't say so. */
  is_forgotten?: boolean
}

/** It is being played, and no evening that its club forgot to end. */
export const isPlayed = ({ status, is_forgotten }: Played) => isLive(status) && !is_forgotten

/** Play has begun before its time: that may have been another tournament's. */
export const isEarly = ({ status, start_time }: Dated, now: number) =>
  isLive(status) && Date.parse(start_time) > now

const groupOf = (tournament: Played) => {
  if (isPlayed(tournament)) return 0
  return isOver(tournament.status) || tournament.is_forgotten ? 2 : 1
}

/** Every list of tournaments: what is played, then the nearest to come, then the past. Of what has begun the latest is first. */
export function comparePlay(one: Played & Dated, other: Played & Dated) {
  const group = groupOf(one)
  const later = Date.parse(one.start_time) - Date.parse(other.start_time)
  return group - groupOf(other) || (group === 1 ? later : -later)
}
