/*
 * Lays out three cards: tournaments to come, the club's best players and the tournaments that
 * ended last. The first list is handed in by the parent, while the other two are read here by
 * queries of their own. For those two, QueryState is given waiting rows, an empty state and a way
 * to draw the answer, so neither card waits for the other.
 */
import { Badge, SimpleGrid } from '@mantine/core'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { STARTING_RATING } from '@/player/ratings.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PlaceBadge } from '@/ui/marks/PlaceBadge.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatAgo, formatDateTime, formatNumber, GAMES, VICTORIES } from '@/ui/text/format.ts'
import { NoTournaments } from '../NoTournaments.tsx'
import type { ClubPanel } from '../panel.ts'
import { type OpenTournament, useClubTopPlayers, useLastFinished } from './queries.ts'

interface OverviewListsProps extends Pick<ClubPanel, 'clubId'> {
  /** Where nothing is planned, it leads to the tab that does so. */
  openTab: ClubPanel['openTab'] | undefined
  /** The first to begin first. */
  toCome: OpenTournament[]
}

/**
 * The badge counts the rows shown, so it stops at this number too: with nine planned tournaments
 * it says 6.
 */
const MOST_TO_COME = 6

/** What comes next, who leads, and what has ended. */
export function OverviewLists({ clubId, openTab, toCome }: OverviewListsProps) {
  // The rows arrive sorted by rating and the place is simply index + 1, so two players with equal
  // ratings still get different places. A rating of 0 or null is shown as STARTING_RATING, because
  // || passes over both.
  const top = useClubTopPlayers(clubId)
  // Numbered by position as well, with 1 for the one that ended last. Where finished_at is null,
  // the time since the start is shown instead.
  const finished = useLastFinished(clubId)
  // Relies on the parent's order: if toCome were sorted otherwise, the cut could drop the nearest
  // tournaments. slice copies, so the parent's array stays as it is.
  const next = toCome.slice(0, MOST_TO_COME)
  // Without a limit of players (null or 0) a planned tournament shows its entries alone, 12 rather
  // than 12/50. When nothing is planned, openTab decides between NoTournaments, which is handed
  // openTab, and a bare empty state.
  return (
    <SimpleGrid minColWidth="19rem">
      <Card
        title="Расписание"
        caption="Ближайшие турниры"
        actions={next.length > 0 && <Badge>{next.length}</Badge>}
      >
        {next.length ? (
          <RowList rows={next}>
            {({ id, name, start_time, counts, max_players }) => (
              <Row
                key={id}
                title={name}
                caption={formatDateTime(start_time)}
                figure={max_players ? `${counts.entries}/${max_players}` : counts.entries}
              />
            )}
          </RowList>
        ) : openTab ? (
          <NoTournaments openTab={openTab} title="Нет запланированных" />
        ) : (
          <EmptyState title="Нет запланированных" />
        )}
      </Card>
      <Card title="Лидерборд" caption="Топ ELO рейтинга">
        <QueryState
          query={top}
          waiting={<WaitingRows count={3} />}
          empty={<EmptyState title="Нет участников" />}
        >
          {(players) => (
            <RowList rows={players.map((player, index) => ({ ...player, place: index + 1 }))}>
              {({ player, place, games_played, wins, elo_rating }) => (
                <Row
                  key={player.id}
                  leading={
                    <>
                      <PlaceBadge place={place} />
                      <PlayerAvatar player={player} size={36} />
                    </>
                  }
                  title={player.name}
                  caption={`${counted(games_played, GAMES)} · ${counted(wins, VICTORIES)}`}
                  figure={formatNumber(elo_rating || STARTING_RATING)}
                />
              )}
            </RowList>
          )}
        </QueryState>
      </Card>
      <Card title="Результаты" caption="Завершённые турниры">
        <QueryState
          query={finished}
          waiting={<WaitingRows count={3} />}
          empty={<EmptyState title="Нет завершённых" />}
        >
          {(tournaments) => (
            <RowList rows={tournaments.map((tournament, index) => ({ ...tournament, place: index + 1 }))}>
              {({ id, name, place, finished_at, start_time }) => (
                <Row
                  key={id}
                  leading={<span className="figures">{place}</span>}
                  title={name}
                  caption={formatAgo(finished_at ?? start_time)}
                />
              )}
            </RowList>
          )}
        </QueryState>
      </Card>
    </SimpleGrid>
  )
}
