import { Stack } from '@mantine/core'
import { PlayerStatsCard } from '../ranks/PlayerStatsCard.tsx'
import { StatusCarousel } from '../ranks/StatusCarousel.tsx'
import type { Standing } from '../standing.ts'

interface OwnStandingProps {
  own: Standing & { place?: number }
  /** In place of the address of his profile. */
  onClick?: () => void
}

/** Beside a ranking: one's own figures and place, and the ranks with the way to the next. */
export const OwnStanding = ({ own, onClick }: OwnStandingProps) => (
  <Stack gap="lg">
    <PlayerStatsCard playerStats={own} position={own.place} onClick={onClick} />
    <StatusCarousel
      gamesPlayed={own.games_played}
      wins={own.wins}
      rating={own.elo_rating}
      manualRank={own.manual_rank}
    />
  </Stack>
)
