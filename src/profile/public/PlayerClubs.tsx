import { ClubLogo } from '@/club/ClubLogo.tsx'
import { findClubPage } from '@/club/club-address.ts'
import { useSite } from '@/core/site/site.ts'
import { RATINGS } from '@/player/ratings.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/text/format.ts'
import type { PlayerClub } from './queries.ts'

/** Beside what he has played in all clubs: some of the games may be from before the club came here. */
export function countClubGames({
  games_played,
  games_here,
}: Pick<PlayerClub, 'games_played' | 'games_here'>) {
  const games = counted(games_played ?? 0, GAMES)
  const brought = (games_played ?? 0) - (games_here ?? 0)
  if (brought <= 0) return games
  return games_here ? `${games} (${formatNumber(brought)} из прежних списков)` : `${games} из прежних списков`
}

const describeGames = (club: PlayerClub) =>
  club.games_played !== null && `${countClubGames(club)} • ${counted(club.wins ?? 0, VICTORIES)}`

const describeRating = ({ elo_rating }: PlayerClub) =>
  elo_rating !== null && `${formatNumber(elo_rating)} ${RATINGS.club.unit}`

/** Both in one line, where there is no room beside it. */
export const describeFigures = (club: PlayerClub) =>
  [describeGames(club), describeRating(club)].filter(Boolean).join(' • ')

/** Where the player plays, with his figures there. */
export function PlayerClubs({ clubs }: { clubs: PlayerClub[] }) {
  const site = useSite()
  return (
    <Card title="Клубы">
      <RowList rows={clubs}>
        {(club) => (
          <Row
            key={club.id}
            leading={<ClubLogo club={club} />}
            title={club.name}
            caption={describeGames(club)}
            figure={describeRating(club)}
            to={findClubPage(site, club, location)}
          />
        )}
      </RowList>
    </Card>
  )
}
