/*
 * Draws a player's entries as a stack of cards, with an empty state when there are none. The list
 * finds the club's name for an entry and passes it down with the lobby callback; the card then
 * works out from the entry whether it is being played. That one answer decides the card's tone,
 * whether a press opens the lobby and which button the footer holds.
 */
import { Button } from '@mantine/core'
import { CalendarPlus, DoorOpen } from 'lucide-react'
import { entryFee, termOf } from '@/tournament/record/fields.ts'
import { TournamentStatusBadge } from '@/tournament/record/TournamentStatusBadge.tsx'
import { useCancelEntry } from '@/tournament/schedule/actions.ts'
import { formatStack } from '@/tournament/schedule/facts.ts'
import { useNameClub } from '@/tournament/schedule/name-club.ts'
import { canCancel, getFormatText, getSeatText, isOut, isPlaying } from '@/tournament/schedule/own-places.ts'
import type { PlayerEntry } from '@/tournament/schedule/player-entries.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatRubles, formatShortDate, formatTime } from '@/ui/text/format.ts'
import classes from '../Profile.module.css'

interface EntriesProps {
  entries: PlayerEntry[]
  onOpenLobby: (entry: PlayerEntry) => void
  /**
   * Left out, the empty state still shows its text but has no button.
   */
  onFindTournament?: () => void
}

/** Where a player has entered, a card for each: for phones. */
export function EntryCards({ entries, onOpenLobby, onFindTournament }: EntriesProps) {
  // Called once for the whole list, as a hook can't be called inside the map; the function it
  // returns can. It may find no name, and the card then drops that fact.
  const nameClub = useNameClub(entries)
  return (
    <section className={classes.section}>
      <SectionHeading title={`Мои турниры (${entries.length})`} />
      {entries.map((entry) => (
        <EntryCard key={entry.id} entry={entry} club={nameClub(entry)} onOpenLobby={onOpenLobby} />
      ))}
      {!entries.length && (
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
}

interface EntryCardProps extends Pick<EntriesProps, 'onOpenLobby'> {
  entry: PlayerEntry
  club: string | undefined
}

function EntryCard({ entry, club, onOpenLobby }: EntryCardProps) {
  // The hook sits in the card and not in the list, so it gets the player id of this very entry.
  const [cancel, isCancelling] = useCancelEntry(entry.player_id)
  const { tournament } = entry
  const isLive = isPlaying(entry)
  // Undefined unless the entry is being played, and the footer tests it as a flag. A played entry
  // therefore shows the lobby button and never the cancel button, even if canCancel would allow
  // it; one that is neither played nor cancellable has no button.
  const openLobby = isLive ? () => onOpenLobby(entry) : undefined
  // False and undefined facts are skipped when drawn, so the line closes up without gaps. The text
  // also serves as the React key, so the facts of one card must differ from one another.
  const facts = [
    !isOut(entry) && '✓ Зарегистрирован',
    getSeatText(entry),
    club,
    tournament.max_players && `${tournament.max_players} макс`,
    getFormatText(tournament.tournament_format),
  ]
  // With a ticket_id the fee figure reads "Билет" and no amount is worked out.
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
          canCancel(entry) && (
            <Button
              fullWidth
              variant="default"
              aria-label={`Отменить регистрацию: ${tournament.name}`}
              loading={isCancelling}
              onClick={() => cancel(entry)}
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
          [
            'Взнос',
            entry.ticket_id
              ? 'Билет'
              : formatRubles(termOf(entry, 'participation_fee', entryFee(tournament))),
          ],
          ['Стек', formatStack(termOf(entry, 'starting_chips', tournament.starting_chips))],
        ]}
      />
    </Card>
  )
}
