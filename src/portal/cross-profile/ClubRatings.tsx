/*
 * Lists a person's clubs as rows that work as a switch for the rest of the page. The component
 * holds no state of its own: the chosen club comes in from the parent, and a press hands back a
 * club id or null through onChoose. Below the rows stands the overall rating, which doesn't depend
 * on the choice.
 */
import { Text } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { RATINGS } from '@/player/ratings.ts'
import { getWinRate } from '@/profile/history/form.ts'
import { countClubGames } from '@/profile/public/PlayerClubs.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatKnown, formatNumber, VICTORIES } from '@/ui/text/format.ts'
import type { PersonOverClubs } from './queries.ts'

type Club = PersonOverClubs['clubs'][number]

interface ClubRatingsProps {
  clubs: readonly Club[]
  /** His Global RPS. */
  form: number | null | undefined
  /**
   * This must be the very object that stands in clubs, because rows are compared with it by
   * identity. A copy with the same id would leave its row unmarked, and a second press would
   * choose it again instead of clearing the choice.
   */
  chosen: Club | undefined
  /**
   * Null means all clubs: it is sent when the chosen row is pressed again.
   */
  onChoose: (clubId: string | null) => void
}

const describe = (club: Club) =>
  [
    countClubGames(club),
    counted(club.wins, VICTORIES),
    `${getWinRate({ gamesPlayed: club.games_played, wins: club.wins })}% WR`,
  ].join(' • ')

/** His rating in each club. A press shows only what he did there; another one shows all again. */
export const ClubRatings = ({ clubs, form, chosen, onChoose }: ClubRatingsProps) => (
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
                <small>{RATINGS.club.unit}</small>
              </>
            }
            onClick={() => onChoose(club === chosen ? null : club.id)}
            isSelected={club === chosen}
            hasArrow
          />
        )}
      </RowList>
    ) : (
      <EmptyState title="Пока не играл в открытых клубах" />
    )}
    <Text size="sm" c="dimmed">
      <b>
        {RATINGS.form.name} {formatKnown(form)}
      </b>{' '}
      — общий рейтинг на платформе. Каждый клуб ведёт свой <b>{RATINGS.club.name}</b> — рейтинг внутри клуба.
    </Text>
  </Card>
)
