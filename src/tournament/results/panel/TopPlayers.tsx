/*
 * Ranks the top players by the order in which the query returns them, with their games, share of
 * wins and rating.
 */
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, GAMES } from '@/ui/text/format.ts'
import { formatRps } from '../../record/money.ts'
import { useTopPlayers } from '../queries.ts'

/**
 * The place is the player's index plus 1, so equal ratings still get different places. The lookup
 * goes by identity and needs RowList to pass on the very objects of the list; a copy would be
 * found at -1 and shown as place 0. The win rate is already in per cent: 33.333 reads 33.3%.
 */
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
              figure={formatRps(player.elo_rating)}
            />
          )}
        </RowList>
      )}
    </QueryState>
  </>
)
