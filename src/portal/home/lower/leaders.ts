import { useLeaderboard } from '@/player/leaderboard/queries.ts'

/** How many players the front page counts as leaders. */
export const LEADERS = 10

export const useLeaders = () => useLeaderboard({ limit: LEADERS })
