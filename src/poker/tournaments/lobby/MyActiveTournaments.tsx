/*
 * Lists the tournaments in which the player still has a part, and takes him to his table once he
 * has a seat. The entries come from one query and are narrowed to those open or in play. Then each
 * row asks for its own seat and chooses between two forms: a way to the table, or a wait with the
 * details and, during registration, a way out.
 */
import { Badge, Button, Menu, Stack } from '@mantine/core'
import { LogIn, X } from 'lucide-react'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { RowMenu } from '@/ui/lists/RowMenu.tsx'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { CHIPS, counted } from '@/ui/text/format.ts'
import { useLeaveTournament } from '../actions.ts'
import { isInPlay, isOpen } from '../online-entry.ts'
import { findOwnStatus, type OwnOnlineEntry, useOwnOnlineEntries, useTournamentSeat } from '../queries.ts'
import { useOpenTournament } from './satellites/TournamentInAddress.tsx'

interface MyActiveTournamentsProps {
  playerId: string
  onJoinTable: (tableId: string, tournamentId: string) => void
}

/** Where the player is expected, or will be. */
export function MyActiveTournaments({ playerId, onJoinTable }: MyActiveTournamentsProps) {
  const { data = [] } = useOwnOnlineEntries(playerId)
  // The player's status is worked out from all his entries for that tournament, not from this row
  // alone, so the whole list is passed along. Finished and cancelled tournaments fall out by the
  // second test.
  const active = data.filter(
    ({ tournament_id, tournament }) =>
      findOwnStatus(data, tournament_id) !== 'eliminated' &&
      (isOpen(tournament.status) || isInPlay(tournament.status)),
  )
  // The list defaults to empty, so nothing is shown while the entries load either, and the heading
  // never stands alone.
  if (!active.length) return null
  return (
    <Stack component="section" gap="md">
      <SectionHeading title="Мои турниры" />
      <RowList rows={active}>
        {(entry) => (
          <TournamentAssignmentCard
            key={entry.tournament_id}
            entry={entry}
            playerId={playerId}
            onJoinTable={onJoinTable}
          />
        )}
      </RowList>
    </Stack>
  )
}

/**
 * Takes the list's own props along, since the row needs the player for his seat and the handler
 * for the button.
 */
interface TournamentAssignmentCardProps extends MyActiveTournamentsProps {
  entry: OwnOnlineEntry
}

function TournamentAssignmentCard({ entry, playerId, onJoinTable }: TournamentAssignmentCardProps) {
  const { tournament, tournament_id: id } = entry
  // Read per row; until the answer is there, the row says that the seating is loading and holds
  // back the badge.
  const { data: seat, isPending } = useTournamentSeat(id, playerId)
  const [leave, isLeaving] = useLeaveTournament(playerId)
  // Kept in a constant so that the check below still holds inside the click handler, where
  // onJoinTable needs a string.
  const table = seat?.table_id
  // This hook must stay above the return for a seated player, or the number of hooks would change
  // when a seat is given.
  const details = useOpenTournament()
  // Having a table is what counts here, not the tournament's status. Seats are numbered from 0 in
  // the data and from 1 on the screen: seat_number 3 reads «Место 4».
  if (table)
    return (
      <Row
        leading={<LiveDot />}
        title={tournament.name}
        caption={[seat.table_name, `Место ${(seat.seat_number ?? 0) + 1}`, counted(seat.chips, CHIPS)].join(
          ' · ',
        )}
        hasLongActions
        actions={
          <Button
            color="live"
            leftSection={<LogIn size={18} aria-hidden />}
            onClick={() => onJoinTable(table, id)}
          >
            Войти за стол
          </Button>
        }
      />
    )
  // Without a table a press on the row opens the details. Leaving is offered in registration
  // alone, though the list also holds tournaments already in play; the menu is disabled while a
  // request to leave is under way.
  return (
    <Row
      title={tournament.name}
      caption={
        <>
          {isPending ? 'Загрузка рассадки...' : 'Ожидание начала турнира...'}
          {!isPending && <Badge color="live">Зарегистрирован</Badge>}
        </>
      }
      onClick={() => details.open(id)}
      actions={
        tournament.status === 'registration' && (
          <RowMenu name={tournament.name} isDisabled={isLeaving}>
            <Menu.Item leftSection={<X size={18} />} onClick={() => leave({ id, ...tournament })}>
              Отменить регистрацию
            </Menu.Item>
          </RowMenu>
        )
      }
    />
  )
}
