/*
 * Offers the player clubs that he can join or turn down, and renders nothing when there are none.
 * The clubs come from `useClubsToJoin`, and his tournament entries decide how each club is
 * described and which title the card gets. Joining calls the backend and then reloads his clubs,
 * his history and his role in clubs; turning a club down goes through `useLeaveClub`.
 */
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
import { describeFigures } from './public/PlayerClubs.tsx'
import { useClubsToJoin } from './public/queries.ts'

/**
 * Clubs have entered him in their tournaments, or keep his rating. What he has won there counts once he joins them; what they have
 * brought along from earlier books stays theirs.
 */
export function ClubsToJoin({ playerId, clubId }: { playerId: string; clubId?: string }) {
  const clubs = useClubsToJoin(playerId, clubId)
  const [join, , isJoining] = useWrite(
    async (club: ClubOfPlayer) => {
      await unwrap(backendClient.rpc('join_club', { p_clan_id: club.id }))
      // Handed on to `done`, which needs the name and the number of games for its message.
      return club
    },
    {
      // The message promises results in the profile only if he has games there; with 0 or null it
      // is just the club's name.
      done: ({ name, games_here }) => [
        'Вы в клубе',
        games_here ? `${name}. Его результаты вошли в ваш профиль и общий рейтинг` : name,
      ],
      failed: 'Не удалось вступить в клуб',
      reloads: [['player-clubs', playerId], ['player-history', playerId], USER_CLUB_KEY],
    },
  )
  // The same action that `OwnClubs` uses for leaving, here for a club that he hasn't joined.
  const leave = useLeaveClub(playerId)
  const { data: entries = [] } = usePlayerEntries(playerId)
  // Stands below all the hooks, since React needs them called in the same order on every render.
  if (!clubs.length) return null
  // If he is entered in several tournaments of a club, the first in the list stands for it.
  const findEntry = ({ id }: ClubOfPlayer) => entries.find(({ tournament }) => tournament.clan_id === id)
  // An entry says more than past figures, so it replaces them. Parts that are empty are dropped,
  // so no stray separator is left.
  const describeClub = (club: ClubOfPlayer) => {
    const entry = findEntry(club)
    if (!entry) return describeFigures(club)
    const { name, start_time } = entry.tournament
    return [name, formatDateTime(start_time), getSeatText(entry)].filter(Boolean).join(' · ')
  }
  // One club with an entry is enough to give the whole card the title about tournaments.
  const hasEntered = clubs.some(findEntry)
  // Compares all his games with those played here, null counting as 0: 12 against 5 means that 7
  // were brought along, and the caption then excludes the earlier lists. Equal numbers leave the
  // caption plain.
  const hasBrought = clubs.some(({ games_played, games_here }) => (games_played ?? 0) > (games_here ?? 0))
  return (
    <Card
      tone="accent"
      title={
        hasEntered
          ? 'Вас записали на турниры'
          : `В ${clubs.length > 1 ? 'клубах' : 'клубе'} есть ваши игры и рейтинг`
      }
      caption={`Вступите в клуб, чтобы его результаты${
        hasBrought ? ', кроме прежних списков,' : ''
      } вошли в ваш профиль и общий рейтинг. Он увидит ваши контакты.`}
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
