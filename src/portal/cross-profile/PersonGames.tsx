/*
 * Turns a person's results into a rating chart and a list of his latest games. Both come from one
 * prepared list, told, which is numbered, given the fitting rating and then narrowed to the chosen
 * club. Without a club the chart follows his form over all games; with one it follows his rating
 * there.
 */
import { Badge, Button } from '@mantine/core'
import { RATINGS, STARTING_RATING } from '@/player/ratings.ts'
import { GameHistory } from '@/profile/history/GameHistory.tsx'
import { RatingChart } from '@/profile/history/RatingChart.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { ClubDots } from '../cross-rating/ClubDots.tsx'
import type { PersonOverClubs } from './queries.ts'

const IN_HISTORY = 20

interface PersonGamesProps {
  /** His Global RPS of today. */
  form: number | null | undefined
  /** The newest first. */
  results: PersonOverClubs['results']
  /** Only what he did there, with his rating there in place of his form. */
  club: PersonOverClubs['clubs'][number] | undefined
  onShowAll: () => void
}

/** How his rating has moved, and his latest games. */
export function PersonGames({ form, results, club, onShowAll }: PersonGamesProps) {
  // Numbering comes before filtering, so a game keeps its number whichever club is chosen. Of 5
  // results the newest is 5 and the oldest 1; if a club has those at index 1 and 3, they stay 4
  // and 2. It relies on results being newest first. A missing rating falls back to
  // STARTING_RATING.
  const told = results
    .map((result, index) => ({
      ...result,
      number: results.length - index,
      elo_after: (club ? result.elo_after : result.form_after) ?? STARTING_RATING,
    }))
    .filter(({ clan_id }) => !club || clan_id === club.id)
  // The chart runs from the oldest game to the newest, so the list is turned round in a copy; told
  // itself must stay newest first for told[0] and the slice below.
  const points = told
    .toReversed()
    .map(({ number, elo_after }) => ({ label: `Игра #${number}`, rating: elo_after }))
  // What has grown old counts for less.
  if (!club && form != null && form !== told[0]?.elo_after) points.push({ label: 'Сегодня', rating: form })
  const latest = told.slice(0, IN_HISTORY)
  // The chart needs more than one result overall but only one in the chosen club. That club then
  // gives a single point, the one case in which hasAxes is set.
  return (
    <>
      <Card level={2} title="Динамика RPS" actions={club && <Badge>{club.name}</Badge>}>
        {told.length && results.length > 1 ? (
          <RatingChart
            points={points}
            unit={RATINGS[club ? 'club' : 'form'].unit}
            hasAxes={points.length === 1}
          />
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
