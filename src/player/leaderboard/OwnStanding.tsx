import { Stack } from '@mantine/core'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { PlayerStatsCard } from '../ranks/PlayerStatsCard.tsx'
import { StatusCarousel } from '../ranks/StatusCarousel.tsx'
import type { Standing } from '../standing.ts'

interface OwnStandingProps {
  /** Undefined while it is being read. */
  own: (Standing & { place?: number }) | undefined
  /** In place of the address of his profile. */
  onClick?: () => void
}

/** Beside a ranking: one's own figures and place, and the ranks with the way to the next. */
export const OwnStanding = ({ own, onClick }: OwnStandingProps) => (
  <Stack gap="lg">
    <PlayerStatsCard playerStats={own} position={own?.place} onClick={onClick} />
    {own ? (
      <StatusCarousel
        gamesPlayed={own.games_played}
        wins={own.wins}
        rating={own.elo_rating}
        manualRank={own.manual_rank}
      />
    ) : (
      <WaitingRows count={1} height="8rem" />
    )}
  </Stack>
)
