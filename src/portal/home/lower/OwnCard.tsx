import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import OwnPlayerCard from '@/profile/OwnPlayerCard.tsx'

/** So many lead the city; the front page names their places. */
export const LEADERS = 10

/** The signed-in player, with his place when he is among the leaders. */
export default function OwnCard() {
  const { data: board } = useLeaderboard({ limit: LEADERS })
  const place = board?.own?.place ?? 0
  return <OwnPlayerCard position={place <= LEADERS ? place : undefined} />
}
