import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import OwnPlayerCard from '@/profile/OwnPlayerCard.tsx'

/** How many players the front page counts as leaders. */
export const LEADERS = 10

/** The signed-in player, with his place when he is among the leaders. */
export default function OwnCard() {
  const { data: board } = useLeaderboard({ limit: LEADERS })
  const place = board?.own?.place ?? 0
  return <OwnPlayerCard position={place <= LEADERS ? place : undefined} />
}
