import { Text } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { CLUB_RATING, GLOBAL_RATING } from '@/player/standing.ts'
import { getWinRate } from '@/profile/history/form.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, GAMES, VICTORIES } from '@/ui/text/format.ts'
import type { PersonOverClubs } from './queries.ts'

type Club = PersonOverClubs['clubs'][number]

interface ClubRatingsProps {
  clubs: readonly Club[]
  /** Over all clubs. */
  rating: number
  chosen: Club | undefined
  onChoose: (clubId: string | null) => void
}

const describe = ({ games_played, wins }: Club) =>
  [
    counted(games_played, GAMES),
    counted(wins, VICTORIES),
    `${getWinRate({ gamesPlayed: games_played, wins })}% WR`,
  ].join(' • ')

/** His rating in each club. A press shows only what he did there; another one shows all again. */
export const ClubRatings = ({ clubs, rating, chosen, onChoose }: ClubRatingsProps) => (
  <Card
    level={2}
    title="Рейтинг по клубам"
    actions={
      <Text size="sm" c="dimmed">
        Клубный + Глобальный
      </Text>
    }
  >
    {clubs.length ? (
      <RowList rows={clubs}>
        {(club) => (
          <Row
            key={club.id}
            leading={<ClubLogo club={club} />}
            title={club.name}
            caption={describe(club)}
            figure={
              <>
                {formatNumber(club.elo_rating)}
                <small>{CLUB_RATING}</small>
              </>
            }
            onClick={() => onChoose(club === chosen ? null : club.id)}
            isSelected={club === chosen}
          />
        )}
      </RowList>
    ) : (
      <EmptyState title="Пока не играл в открытых клубах" />
    )}
    <Text size="sm" c="dimmed">
      <b>
        {GLOBAL_RATING} {formatNumber(rating)}
      </b>{' '}
      — общий рейтинг на платформе. Каждый клуб ведёт свой <b>{CLUB_RATING}</b> — рейтинг внутри клуба.
    </Text>
  </Card>
)
