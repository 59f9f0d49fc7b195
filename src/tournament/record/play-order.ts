import { isAhead, isLive, isOver } from './statuses.ts'

interface Dated {
  status: string
  start_time: string
}

/** Its time has yet to come, and it hasn't been played early either. */
export const isToCome = ({ status, start_time }: Dated, now: number) =>
  isAhead(status) && Date.parse(start_time) > now

/** A tournament that nobody has started so long after its time never begins. */
const FORGOTTEN_MS = 24 * 3_600_000

/** Every list of tournaments: what is live, then the nearest to come, then the past with the latest first. */
export function comparePlay(now: number) {
  const groupOf = ({ status, start_time }: Dated) => {
    if (isLive(status)) return 0
    return isOver(status) || Date.parse(start_time) < now - FORGOTTEN_MS ? 2 : 1
  }
  return (one: Dated, other: Dated) => {
    const group = groupOf(one)
    const later = Date.parse(one.start_time) - Date.parse(other.start_time)
    return group - groupOf(other) || (group === 2 ? -later : later)
  }
}
