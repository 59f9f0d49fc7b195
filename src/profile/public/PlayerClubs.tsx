import { Avatar } from '@mantine/core'
import { resolveImageUrl } from '@/core/files/images.ts'
import { useSite } from '@/core/site/site.ts'
import { Card } from '@/ui/Card.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import type { PlayerClub } from './queries.ts'

/** Where the player plays, with his figures there. */
export function PlayerClubs({ clubs }: { clubs: PlayerClub[] }) {
  const { hasScreen } = useSite()
  return (
    <Card title="Клубы">
      <RowList rows={clubs}>
        {({ id, name, logo_url, primary_color, rating }) => (
          <Row
            key={id}
            leading={
              <Avatar src={resolveImageUrl(logo_url) || null} alt="" color={primary_color ?? '#666'}>
                {name.charAt(0).toUpperCase()}
              </Avatar>
            }
            title={name}
            caption={rating && `${counted(rating.games_played, GAMES)} • ${counted(rating.wins, VICTORIES)}`}
            figure={rating && `${formatNumber(rating.elo_rating)} RPS`}
            to={hasScreen(`/club/${id}`) ? `/club/${id}` : undefined}
          />
        )}
      </RowList>
    </Card>
  )
}
