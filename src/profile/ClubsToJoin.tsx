import { Button } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { Card } from '@/ui/Card.tsx'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'
import { describeGames } from './public/PlayerClubs.tsx'
import type { PlayerClub } from './public/queries.ts'

/** Clubs have entered him in their tournaments. Only what he has played in clubs of his own counts overall. */
export function ClubsToJoin({ playerId, clubs }: { playerId: string; clubs: PlayerClub[] }) {
  const [join, isJoining] = useWrite(
    async (clubId: string) => {
      await unwrap(backendClient.rpc('ensure_club_membership', { p_player_id: playerId, p_clan_id: clubId }))
      return true
    },
    {
      done: ['Вы в клубе', 'Его турниры вошли в ваш общий рейтинг'],
      failed: 'Не удалось вступить в клуб',
      reloads: [
        ['player-clubs', playerId],
        ['player-history', playerId],
      ],
    },
  )
  const [refuse, isRefusing] = useWrite(
    (clubId: string) =>
      changedRows(
        backendClient
          .from('clan_members')
          .delete()
          .eq('player_id', playerId)
          .eq('clan_id', clubId)
          .select('id'),
      ),
    {
      done: 'Клуб убран из вашего профиля',
      failed: 'Не удалось убрать клуб',
      reloads: [['player-clubs', playerId]],
    },
  )
  if (!clubs.length) return null
  return (
    <Card
      tone="accent"
      title="Вы играли в этих клубах"
      caption="Вступите, чтобы их турниры вошли в ваш общий рейтинг. Клуб увидит ваши контакты."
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
                <Button disabled={isJoining || isRefusing} onClick={() => join(club.id)}>
                  Вступить
                </Button>
                <Button variant="default" disabled={isJoining || isRefusing} onClick={() => refuse(club.id)}>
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
