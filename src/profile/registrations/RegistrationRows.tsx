/*
 * Shows a player's entries as rows inside a single card, with a badge that counts them. A row puts
 * its facts on one line under the tournament's name and offers one action at most: the lobby while
 * he is playing, otherwise cancelling if the entry allows it. The parent decides what opening a
 * lobby or looking for a tournament means; the row cancels by itself.
 */
import { Badge, Button } from '@mantine/core'
import { CalendarPlus } from 'lucide-react'
import { entryFee } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { useCancelEntry } from '@/tournament/schedule/actions.ts'
import { canCancel, getFormatText, getSeatText, isPlaying } from '@/tournament/schedule/own-places.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'

interface RegistrationsProps {
  registrations: PlayerEntry[]
  onOpenLobby: (registration: PlayerEntry) => void
  /**
   * Left out, it leaves the empty state without its button.
   */
  onFindTournament?: () => void
}

/**
 * Word forms for the badge, by Russian grammar: 1 активный, but 2 or 5 активных.
 */
const ACTIVE = ['активный', 'активных', 'активных'] as const

/** Where a player has entered, a line for each: for wide screens. */
export function RegistrationRows({ registrations, onOpenLobby, onFindTournament }: RegistrationsProps) {
  // The badge stays when the list is empty and then counts zero.
  return (
    <Card title="Мои турниры" actions={<Badge>{counted(registrations.length, ACTIVE)}</Badge>}>
      {registrations.length ? (
        <RowList rows={registrations}>
          {(registration) => (
            <RegistrationRow key={registration.id} registration={registration} onOpenLobby={onOpenLobby} />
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

interface RegistrationRowProps extends Pick<RegistrationsProps, 'onOpenLobby'> {
  registration: PlayerEntry
}

function RegistrationRow({ registration, onOpenLobby }: RegistrationRowProps) {
  // Takes the player from the registration, so the list needs no player id of its own.
  const [cancel, isCancelling] = useCancelEntry(registration.player_id)
  const { tournament } = registration
  // Also marks the row as selected, which sets a tournament in play apart from the others.
  const isLive = isPlaying(registration)
  // Undefined unless he is playing: the row can't be clicked then, and its action falls through to
  // cancelling.
  const openLobby = isLive ? () => onOpenLobby(registration) : undefined
  // In the order in which they are read. Empty ones are filtered out before joining, so a missing
  // seat leaves no stray dot at the end.
  const facts = [
    formatShortDate(tournament.start_time),
    formatTime(tournament.start_time),
    registration.ticket_id ? 'По билету' : formatRubles(entryFee(tournament)),
    getFormatText(tournament.tournament_format),
    getSeatText(registration),
  ]
  return (
    <Row
      title={tournament.name}
      caption={facts.filter(Boolean).join(' · ')}
      figure={<TournamentStatusBadge status={tournament.status} />}
      isSelected={isLive}
      onClick={openLobby}
      actions={
        openLobby ? (
          <Button variant="subtle" color="live" onClick={openLobby}>
            Лобби
          </Button>
        ) : (
          canCancel(registration) && (
            <Button
              variant="subtle"
              color="gray"
              aria-label={`Отменить: ${tournament.name}`}
              loading={isCancelling}
              onClick={() => cancel(registration)}
            >
              Отменить
            </Button>
          )
        )
      }
    />
  )
}
