import { Stack } from '@mantine/core'
import { useOwnStanding } from '@/player/leaderboard/own-standing.ts'
import { useLeaderboard } from '@/player/leaderboard/queries.ts'
import { RatingList } from '@/player/leaderboard/RatingList.tsx'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import { StatusCarousel } from '@/player/ranks/StatusCarousel.tsx'
import { usePlayerInAddress } from '@/profile/public/PlayerInAddress.tsx'
import { counted, PLAYERS } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { useScreen } from '@/ui/use-screen.ts'
import { Columns } from '../Columns.tsx'
import type { ClubAppScope } from '../tabs.ts'

/** Who stands where, and how far one's own next rank is. */
export default function RatingTab({ club, openTab }: ClubAppScope) {
  const { data: board } = useLeaderboard({ clubId: club?.id })
  const own = useOwnStanding(club?.id, board)
  const player = usePlayerInAddress()
  const isWide = useScreen('desktop')
  const standing = own && (
    <Stack gap="lg">
      <PlayerStatsCard playerStats={own} position={own.place} onClick={() => openTab.open('profile')} />
      <StatusCarousel
        gamesPlayed={own.games_played}
        wins={own.wins}
        rating={own.elo_rating}
        manualRank={own.manual_rank}
      />
    </Stack>
  )
  return (
    <Columns aside={standing}>
      <SectionHeading level={1} title="Рейтинг" caption={board && counted(board.ranked, PLAYERS)} />
      {!isWide && standing}
      <RatingList clubId={club?.id} onPlayerClick={({ id }) => player.open(id)} />
    </Columns>
  )
}
