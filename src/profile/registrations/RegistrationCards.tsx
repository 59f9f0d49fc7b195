/*
 * Lists a player's entries as cards under a heading with their number, or an empty state when
 * there are none. The state of an entry decides what its card offers: the lobby while he is
 * playing, else cancelling where that is allowed, else nothing. Opening the lobby and finding a
 * tournament are left to the parent through callbacks, while cancelling is done by the card
 * itself.
 */
import { Button } from '@mantine/core'
import { CalendarPlus, DoorOpen } from 'lucide-react'
import { entryFee } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { useCancelEntry } from '@/tournament/schedule/actions.ts'
import { canCancel, getFormatText, getSeatText, isOut, isPlaying } from '@/tournament/schedule/own-places.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'
import classes from '../Profile.module.css'

interface RegistrationsProps {
  registrations: PlayerEntry[]
  onOpenLobby: (registration: PlayerEntry) => void
  /**
   * Without this callback the empty state has its text but no button.
   */
  onFindTournament?: () => void
}

/** Where a player has entered, a card for each: for phones. */
export const RegistrationCards = ({ registrations, onOpenLobby, onFindTournament }: RegistrationsProps) => (
  <section className={classes.section}>
    <SectionHeading title={`Мои турниры (${registrations.length})`} />
    {registrations.map((registration) => (
      <RegistrationCard key={registration.id} registration={registration} onOpenLobby={onOpenLobby} />
    ))}
    {!registrations.length && (
      <EmptyState
        icon={CalendarPlus}
        title="Нет активных регистраций"
        text="Запишитесь на турнир, чтобы начать играть"
      >
        {onFindTournament && <Button onClick={onFindTournament}>Выбрать турнир</Button>}
      </EmptyState>
    )}
  </section>
)

/**
 * Borrows the callback's type from the list's props, so that the two can't drift apart.
 */
interface RegistrationCardProps extends Pick<RegistrationsProps, 'onOpenLobby'> {
  registration: PlayerEntry
}

function RegistrationCard({ registration, onOpenLobby }: RegistrationCardProps) {
  // The player comes from the registration itself; the list is not told whose entries it shows.
  const [cancel, isCancelling] = useCancelEntry(registration.player_id)
  const { tournament } = registration
  const isLive = isPlaying(registration)
  // Being undefined is what switches the card over: it then has no click handler, and the footer
  // turns from the lobby button to cancelling.
  const openLobby = isLive ? () => onOpenLobby(registration) : undefined
  // Facts that don't apply come out empty and get no span. The text of a fact is also its key, so
  // two facts of one card must not read the same.
  const facts = [
    !isOut(registration) && '✓ Зарегистрирован',
    getSeatText(registration),
    tournament.max_players && `${tournament.max_players} макс`,
    getFormatText(tournament.tournament_format),
  ]
  // An entry paid with a ticket shows the word for it in place of the fee. The stack is given in
  // rounded thousands: 25000 chips read 25K.
  return (
    <Card
      title={tournament.name}
      tone={isLive ? 'live' : undefined}
      actions={<TournamentStatusBadge status={tournament.status} />}
      onClick={openLobby}
      footer={
        openLobby ? (
          <Button fullWidth leftSection={<DoorOpen size={18} />} onClick={openLobby}>
            Лобби игрока
          </Button>
        ) : (
          canCancel(registration) && (
            <Button
              fullWidth
              variant="default"
              aria-label={`Отменить регистрацию: ${tournament.name}`}
              loading={isCancelling}
              onClick={() => cancel(registration)}
            >
              Отменить регистрацию
            </Button>
          )
        )
      }
    >
      <p className={classes.facts}>{facts.map((fact) => fact && <span key={fact}>{fact}</span>)}</p>
      <Figures
        isPlain
        items={[
          ['Дата', formatShortDate(tournament.start_time)],
          ['Время', formatTime(tournament.start_time)],
          ['Взнос', registration.ticket_id ? 'Билет' : formatRubles(entryFee(tournament))],
          ['Стек', `${Math.round(tournament.starting_chips / 1000)}K`],
        ]}
      />
    </Card>
  )
}
