import { Badge, Button } from '@mantine/core'
import type { Player } from '@/player/own-player.ts'
import { CLUB_RATING, GLOBAL_RATING } from '@/player/standing.ts'
import { GameHistory } from '@/profile/history/GameHistory.tsx'
import { RatingChart } from '@/profile/history/RatingChart.tsx'
import { tellRatings } from '@/profile/history/rating-history.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { ClubDots } from '../cross-rating/ClubDots.tsx'
import type { PersonOverClubs } from './queries.ts'

const IN_HISTORY = 20

interface PersonGamesProps {
  player: Player
  /** The newest first. */
  results: PersonOverClubs['results']
  /** Only what he did there, with his rating there. */
  club: PersonOverClubs['clubs'][number] | undefined
  onShowAll: () => void
}

/** How his rating has moved, and his latest games. */
export function PersonGames({ player, results, club, onShowAll }: PersonGamesProps) {
  const numbered = results.map((result, index) => ({ ...result, number: results.length - index }))
  const chosen = club
    ? numbered
        .filter(({ clan_id }) => clan_id === club.id)
        .map((result) => ({ ...result, overall_before: null, overall_after: null }))
    : numbered
  const told = tellRatings(chosen, (club ?? player).elo_rating)
  const points = told
    .toReversed()
    .map(({ number, elo_after }) => ({ label: `Игра #${number}`, rating: elo_after }))
  const latest = told.slice(0, IN_HISTORY)
  return (
    <>
      <Card level={2} title="Динамика RPS" actions={club && <Badge>{club.name}</Badge>}>
        {points.length > 1 ? (
          <RatingChart points={points} unit={club ? CLUB_RATING : GLOBAL_RATING} />
        ) : (
          <EmptyState title="Недостаточно данных для графика" />
        )}
      </Card>
      <Card
        level={2}
        title={`История игр (${latest.length})`}
        actions={
          club && (
            <Button variant="subtle" onClick={onShowAll}>
              Показать все
            </Button>
          )
        }
      >
        {latest.length ? (
          <GameHistory
            results={latest}
            where={({ clan_id, club_name, club_color }) =>
              clan_id && (
                <span>
                  <ClubDots clubs={[{ id: clan_id, name: club_name ?? '', color: club_color }]} /> {club_name}
                </span>
              )
            }
          />
        ) : (
          <EmptyState title="Нет результатов" />
        )}
      </Card>
    </>
  )
}
