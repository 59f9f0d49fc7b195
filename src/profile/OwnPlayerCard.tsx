import { useOwnPlayer } from '@/player/own-player.ts'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'

/** The signed-in person at a glance, with his place where the page knows it; a press opens his profile. */
export default function OwnPlayerCard({ position }: { position?: number }) {
  const { data: player } = useOwnPlayer()
  return player && <PlayerStatsCard playerStats={player} position={position} />
}
