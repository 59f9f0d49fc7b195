/*
 * Shows the live tournaments that a chosen ticket can pay for and spends one entry on the one
 * picked. LiveTournaments joins three readings, the tournaments, the player's entries and his
 * queue places, into a filtered list, and gives that to QueryState in place of the full one.
 * Pressing a row's button calls the writer from useTicketSpending, and the dialog closes only
 * after a truthy result, so a failed attempt leaves the list open for another try.
 */
import { Button } from '@mantine/core'
import { CalendarDays } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { entryState } from '@/tournament/schedule/entry-state.ts'
import { usePlayerEntries } from '@/tournament/schedule/player-entries.ts'
import { useQueuePlaces, useTournaments } from '@/tournament/schedule/queries.ts'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { useTicketSpending } from './actions.ts'

interface SpendTicketDialogProps extends LiveTournamentsProps {
  opened: boolean
}

/** The live tournaments that a ticket can pay for. */
export const SpendTicketDialog = ({ opened, ...props }: SpendTicketDialogProps) => (
  <EditorDialog
    opened={opened}
    onClose={props.onClose}
    title="Запись по билету"
    text="Билет оплачивает вход, на месте платить не нужно. Клуб увидит ваши контакты"
  >
    <LiveTournaments {...props} />
  </EditorDialog>
)

interface LiveTournamentsProps {
  playerId: string
  ticketId: string
  onClose: () => void
}

function LiveTournaments({ playerId, ticketId, onClose }: LiveTournamentsProps) {
  const now = useNow()
  const tournaments = useTournaments()
  const { data: entries = [] } = usePlayerEntries(playerId)
  const { data: places = [] } = useQueuePlaces(playerId)
  const [spend, , isSpending] = useTicketSpending(playerId)
  // Stays undefined until the tournaments have been read, so a list that is still loading isn't
  // taken for one with nothing to pay for.
  const payable = tournaments.data?.filter((tournament) => {
    // Matches both entries and queue places. Their tournament_id may be null, which equals no
    // tournament's id, so such rows drop out.
    const isHere = ({ tournament_id }: { tournament_id: string | null }) => tournament_id === tournament.id
    // An existing entry decides alone: it qualifies if it is registered and has no ticket yet. One
    // already paid by a ticket, or with another status, hides the tournament even if entry is
    // still open.
    const entry = entries.find(isHere)
    // A ticket can also pay for an entry that already exists.
    if (entry) return entry.status === 'registered' && !entry.ticket_id
    // Without an entry, the tournament must be open to the player or have offered him a place; his
    // queue place is passed in because entryState takes it into account.
    return ['open', 'offered'].includes(entryState(tournament, { waiting: places.find(isHere) }, now).kind)
  })
  // Keeps the loading and error fields of the original query and swaps only its data, so the empty
  // message also appears when tournaments exist but none passes the filter.
  return (
    <QueryState
      query={{ ...tournaments, data: payable }}
      waiting={<WaitingRows count={3} />}
      empty={
        <EmptyState
          icon={CalendarDays}
          title="Сейчас записаться некуда"
          text="Билет останется у вас: загляните, когда клубы объявят новые турниры."
        />
      }
    >
      {(list) => (
        <RowList rows={list}>
          {(tournament) => (
            <Row
              key={tournament.id}
              title={tournament.name}
              caption={[formatDateTime(tournament.start_time), tournament.club?.name]
                .filter(Boolean)
                .join(' · ')}
              actions={
                <Button
                  variant="default"
                  loading={isSpending(tournament)}
                  onClick={async () => (await spend(tournament, ticketId)) && onClose()}
                >
                  Записаться
                </Button>
              }
            />
          )}
        </RowList>
      )}
    </QueryState>
  )
}
