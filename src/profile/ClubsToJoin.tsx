import { Button } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { backendClient } from '@/core/backend/backend-client.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { useLeaveClub } from './actions.ts'
import { describeGames } from './public/PlayerClubs.tsx'
import { useClubsToJoin } from './public/queries.ts'

/** Clubs have entered him in their tournaments. What he has won there counts once he joins them. */
export function ClubsToJoin({ playerId, clubId }: { playerId: string; clubId?: string }) {
  const clubs = useClubsToJoin(playerId, clubId)
  const [join, isJoining] = useWrite(
    (clubId: string) => unwrap(backendClient.rpc('join_club', { p_clan_id: clubId })),
    {
      done: ['Вы в клубе', 'Его результаты вошли в ваш профиль и общий рейтинг'],
      failed: 'Не удалось вступить в клуб',
      reloads: [['player-clubs', playerId], ['player-history', playerId], USER_CLUB_KEY],
    },
  )
  const [leave, isLeaving] = useLeaveClub(playerId)
  if (!clubs.length) return null
  return (
    <Card
      tone="accent"
      title="Вас записали на турниры"
      caption="Вступите в клуб, чтобы его результаты вошли в ваш профиль и общий рейтинг. Он увидит ваши контакты."
    >
      <RowList rows={clubs}>
        {(club) => (
          <Row
            key={club.id}
            leading={<ClubLogo club={club} />}
            title={club.name}
            caption={describeGames(club)}
            hasLongActions
            actions={
              <>
                <Button disabled={isJoining || isLeaving} onClick={() => join(club.id)}>
                  Вступить
                </Button>
                <Button variant="default" disabled={isJoining || isLeaving} onClick={() => leave(club)}>
                  Не мой клуб
                </Button>
              </>
            }
          />
        )}
      </RowList>
    </Card>
  )
}
