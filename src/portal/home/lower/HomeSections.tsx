import { PlayerInAddress, usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { HomeResults } from './HomeResults.tsx'
import { PlatformLeaders } from './PlatformLeaders.tsx'

interface HomeSectionsProps {
  /** How many of each are in sight. */
  leaders: number
  results: number
}

/** Who leads the city, and how its last evening ended. */
export default function HomeSections({ leaders, results }: HomeSectionsProps) {
  const player = usePlayerInAddress()
  return (
    <>
      <RevealOnScroll>
        <PlatformLeaders shown={leaders} onPlayerClick={player.open} />
      </RevealOnScroll>
      <RevealOnScroll delay={0.1}>
        <HomeResults shown={results} onPlayerClick={player.open} />
      </RevealOnScroll>
      <PlayerInAddress />
    </>
  )
}
