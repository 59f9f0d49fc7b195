/*
 * Draws a player's entries as rows inside a single card whose badge counts them, or an empty state
 * in place of the rows. The rules match those of EntryCards: an entry being played opens its
 * lobby, another one may be cancelled if canCancel agrees. A change to either rule has to be made
 * in both places, since the two share only the helpers and not the markup.
 */
import { Badge, Button } from '@mantine/core'
import { CalendarPlus } from 'lucide-react'
import { entryFee, termOf } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { useCancelEntry } from '@/tournament/schedule/actions.ts'
import { useNameClub } from '@/tournament/schedule/name-club.ts'
import { canCancel, getFormatText, getSeatText, isPlaying } from '@/tournament/schedule/own-places.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'
import { counted, formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'

interface EntriesProps {
  entries: PlayerEntry[]
  onOpenLobby: (entry: PlayerEntry) => void
  /**
   * Only the empty state uses it; without it no button is offered there.
   */
  onFindTournament?: () => void
}

/**
 * The Russian forms after 1, after 2 to 4 and after 5 or more. The adjective is the same in the
 * last two, hence the repetition; the tuple still needs all three places.
 */
const ACTIVE = ['активный', 'активных', 'активных'] as const

/** Where a player has entered, a line for each: for wide screens. */
export function EntryRows({ entries, onOpenLobby, onFindTournament }: EntriesProps) {
  // Resolved for the whole list at once, because a hook may not run inside the row callback.
  const nameClub = useNameClub(entries)
  return (
    <Card title="Мои турниры" actions={<Badge>{counted(entries.length, ACTIVE)}</Badge>}>
      {entries.length ? (
        <RowList rows={entries}>
          {(entry) => (
            <EntryRow key={entry.id} entry={entry} club={nameClub(entry)} onOpenLobby={onOpenLobby} />
          )}
        </RowList>
      ) : (
        <EmptyState icon={CalendarPlus} title="Нет активных регистраций">
          {onFindTournament && <Button onClick={onFindTournament}>Записаться на турнир →</Button>}
        </EmptyState>
      )}
    </Card>
  )
}

interface EntryRowProps extends Pick<EntriesProps, 'onOpenLobby'> {
  entry: PlayerEntry
  club: string | undefined
}

function EntryRow({ entry, club, onOpenLobby }: EntryRowProps) {
  // Called per row, so cancelling is tied to the player of that entry.
  const [cancel, isCancelling] = useCancelEntry(entry.player_id)
  const { tournament } = entry
  const isLive = isPlaying(entry)
  // Also the switch for the actions below: when set, the row can be pressed and shows the lobby
  // button; when undefined, the row ignores presses and the cancel button may take its place.
  const openLobby = isLive ? () => onOpenLobby(entry) : undefined
  // The order here is the order on screen. A ticket replaces the amount, so the fee is worked out
  // only for entries without a ticket_id. The club may be undefined, which FactLine receives as it
  // is.
  const facts = [
    formatShortDate(tournament.start_time),
    formatTime(tournament.start_time),
    entry.ticket_id ? 'По билету' : formatRubles(termOf(entry, 'participation_fee', entryFee(tournament))),
    getFormatText(tournament.tournament_format),
    getSeatText(entry),
    club,
  ]
  return (
    <Row
      title={tournament.name}
      caption={<FactLine facts={facts} />}
      figure={<TournamentStatusBadge status={tournament.status} />}
      isSelected={isLive}
      onClick={openLobby}
      actions={
        openLobby ? (
          <Button variant="subtle" color="live" onClick={openLobby}>
            Лобби
          </Button>
        ) : (
          canCancel(entry) && (
            <Button
              variant="subtle"
              color="gray"
              aria-label={`Отменить: ${tournament.name}`}
              loading={isCancelling}
              onClick={() => cancel(entry)}
            >
              Отменить
            </Button>
          )
        )
      }
    />
  )
}
