/*
 * Splits one leaderboard into a podium and a list of rows beneath it, and draws neither until the
 * board has enough players. The signed-in player's row is marked by comparing ids, and a press on
 * the podium or on a row hands the player's id to the parent.
 */
import { Stack } from '@mantine/core'
import { LeaderboardPodium } from '@/player/leaderboard/LeaderboardPodium.tsx'
import { LeaderboardRow } from '@/player/leaderboard/LeaderboardRow.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { AllLink } from '../AllLink.tsx'
import { useLeaders } from './leaders.ts'

const PODIUM = 3

interface PlatformLeadersProps {
  shown: number
  onPlayerClick: (id: string) => void
}

/** The best players of the city's clubs, once there are enough for a podium. */
export function PlatformLeaders({ shown, onPlayerClick }: PlatformLeadersProps) {
  const { data: board } = useLeaders()
  if (!board || board.players.length < PODIUM) return null
  // `shown` counts the podium in: with 5, the slice takes indexes 3 and 4, so two rows follow.
  // With 3 it is empty and the list is left out.
  const rows = board.players.slice(PODIUM, shown)
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Лидеры платформы">
        <AllLink to="/cross-rating">Полный рейтинг</AllLink>
      </SectionHeading>
      <LeaderboardPodium topPlayers={board.players} onPlayerClick={({ id }) => onPlayerClick(id)} />
      {rows.length > 0 && (
        <RowList rows={rows}>
          {(player) => (
            <LeaderboardRow
              key={player.id}
              player={player}
              rank={player.place}
              isCurrentUser={player.id === board.own?.id}
              onClick={() => onPlayerClick(player.id)}
            />
          )}
        </RowList>
      )}
    </Stack>
  )
}
