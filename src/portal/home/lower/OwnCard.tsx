import OwnPlayerCard from '@/profile/OwnPlayerCard.tsx'
import { LEADERS, useLeaders } from './leaders.ts'

/** The signed-in player, with his place when he is among the leaders. */
export default function OwnCard() {
  const { data: board } = useLeaders()
  const place = board?.own?.place ?? 0
  return <OwnPlayerCard position={place <= LEADERS ? place : undefined} />
}
