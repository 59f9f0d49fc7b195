import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { counted, formatNumber, GAMES } from '@/ui/format.ts'
import { PlaceBadge } from '@/ui/PlaceBadge.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { EmptyState, WaitingRows } from '@/ui/States.tsx'
import { useTopPlayers } from '../queries.ts'

export const TopPlayers = () => (
  <>
    <SectionHeading title="Топ игроков по RPS рейтингу" />
    <QueryState
      query={useTopPlayers()}
      waiting={<WaitingRows />}
      empty={
        <EmptyState title="Пока никто не играл" text="Рейтинг начнётся с первого завершённого турнира" />
      }
    >
      {(players) => (
        <RowList rows={players}>
          {(player) => (
            <Row
              key={player.id}
              leading={
                <>
                  <PlaceBadge place={players.indexOf(player) + 1} />
                  <PlayerAvatar player={player} />
                </>
              }
              title={player.name}
              caption={`${counted(player.games_played, GAMES)} • ${player.winRate.toFixed(1)}% побед`}
              figure={`${formatNumber(player.elo_rating)} RPS`}
            />
          )}
        </RowList>
      )}
    </QueryState>
  </>
)
