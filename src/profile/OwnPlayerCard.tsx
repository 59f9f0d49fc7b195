import { useOwnPlayer } from '@/player/own-player.ts'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'

/** The signed-in person at a glance; a press opens his profile. */
export default function OwnPlayerCard() {
  const { data: player } = useOwnPlayer()
  return player && <PlayerStatsCard playerStats={player} />
}
