import { ClubLogo } from '@/club/ClubLogo.tsx'
import { findClubPage } from '@/club/club-page.ts'
import { useSite } from '@/core/site/site.ts'
import { Card } from '@/ui/Card.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import type { PlayerClub } from './queries.ts'

/** Where the player plays, with his figures there. */
export function PlayerClubs({ clubs }: { clubs: PlayerClub[] }) {
  const site = useSite()
  return (
    <Card title="Клубы">
      <RowList rows={clubs}>
        {({ rating, ...club }) => (
          <Row
            key={club.id}
            leading={<ClubLogo club={club} />}
            title={club.name}
            caption={rating && `${counted(rating.games_played, GAMES)} • ${counted(rating.wins, VICTORIES)}`}
            figure={rating && `${formatNumber(rating.elo_rating)} RPS`}
            to={findClubPage(site, club)}
          />
        )}
      </RowList>
    </Card>
  )
}
