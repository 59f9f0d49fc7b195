import { Button } from '@mantine/core'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { backendClient } from '@/core/backend/backend-client.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { ClubOfPlayer } from '@/player/clubs.ts'
import { getSeatText } from '@/tournament/schedule/own-places.ts'
import { usePlayerEntries } from '@/tournament/schedule/player-entries.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { useLeaveClub } from './actions.ts'
import { describeGames } from './public/PlayerClubs.tsx'
import { useClubsToJoin } from './public/queries.ts'

/** Clubs have entered him in their tournaments. What he has won there counts once he joins them. */
export function ClubsToJoin({ playerId, clubId }: { playerId: string; clubId?: string }) {
  const clubs = useClubsToJoin(playerId, clubId)
  const [join, , isJoining] = useWrite(
    async ({ id, name }: ClubOfPlayer) => {
      await unwrap(backendClient.rpc('join_club', { p_clan_id: id }))
      return name
    },
    {
      done: (name) => ['Вы в клубе', `${name}. Его результаты вошли в ваш профиль и общий рейтинг`],
      failed: 'Не удалось вступить в клуб',
      reloads: [['player-clubs', playerId], ['player-history', playerId], USER_CLUB_KEY],
    },
  )
  const leave = useLeaveClub(playerId)
  const { data: entries = [] } = usePlayerEntries(playerId)
  if (!clubs.length) return null
  const describeClub = (club: ClubOfPlayer) => {
    const entry = entries.find(({ tournament }) => tournament.clan_id === club.id)
    if (!entry) return describeGames(club)
    const { name, start_time } = entry.tournament
    return [name, formatDateTime(start_time), getSeatText(entry)].filter(Boolean).join(' · ')
  }
  return (
    <Card
      tone="accent"
      title="Вас записали на турниры"
      caption="Вступите в клуб, чтобы его результаты вошли в ваш профиль и общий рейтинг. Он увидит ваши контакты."
    >
      <StillRowList rows={clubs}>
        {(club, hasLeft) => (
          <Row
            key={club.id}
            hasLeft={hasLeft}
            leading={<ClubLogo club={club} />}
            title={club.name}
            caption={describeClub(club)}
            hasLongActions
            actions={
              <>
                <Button loading={isJoining(club)} onClick={() => join(club)}>
                  Вступить
                </Button>
                <Button variant="default" onClick={() => leave(club)}>
                  Не мой клуб
                </Button>
              </>
            }
          />
        )}
      </StillRowList>
    </Card>
  )
}
