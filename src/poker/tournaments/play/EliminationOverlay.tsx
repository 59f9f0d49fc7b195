/*
 * Shows a knocked-out player his finishing place, prize, bounty and tickets in a dialog. The place
 * comes from his own entry, while the tournament and the full entry list give the prize table, the
 * field size and the name of whoever knocked him out. What he has dismissed is kept in local
 * state, so the dialog can come up a second time when tickets are given at the end. The parent can
 * hold it back with isCovered without marking it as read.
 */
import { Anchor, Button } from '@mantine/core'
import { Award, Medal, Trophy } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { counted, formatNumber, OF_PARTICIPANTS } from '@/ui/text/format.ts'
import { findEndByHand, isEntryOpen, isInPlay } from '../online-entry.ts'
import { findPrizes, formatPrize, pointsFor } from '../prizes.ts'
import { useOnlineEntries, useOnlineTournament, useOwnOnlineEntries } from '../queries.ts'
import { entrantName } from './entrant-name.ts'
import classes from './Overlays.module.css'

/**
 * Indexed by place - 1, as MARKS is. From fourth place on both lookups give undefined, and the
 * plain number is shown instead.
 */
const ICONS = [Trophy, Medal, Award]
const MARKS = ['🥇', '🥈', '🥉']
/**
 * The button to the results is offered down to this place, and only once the tournament is no
 * longer in play.
 */
const SHOWN_RESULTS = 10

interface EliminationOverlayProps {
  playerId: string
  tournamentId: string
  /** Something else is open over the table, and is looked at first. */
  isCovered: boolean
  onResults: () => void
}

/** How the tournament has ended for the player. */
export function EliminationOverlay(props: EliminationOverlayProps) {
  const { playerId, tournamentId, isCovered, onResults } = props
  const { data: own } = useOwnOnlineEntries(playerId)
  const { data: tournament } = useOnlineTournament(tournamentId)
  const { data: entries = [] } = useOnlineEntries(tournamentId)
  /** What he has read of it: tickets are given only when the others have played on to the end. */
  const [read, setRead] = useState<'place' | 'ticket'>()
  const entry = own?.find((one) => one.tournament_id === tournamentId)
  // Null for a player who is still in, and also for one whose place is not known yet. Either way
  // nothing is rendered.
  const place = entry?.status === 'eliminated' ? entry.finish_position : null
  if (!entry || !place) return null

  // Places count from 1 and the prize list from 0, so third place reads index 2. A place beyond
  // the list, or a tournament that is still loading, falls back to no money and no tickets.
  const { amount: brings = 0, tickets = 0 } =
    (tournament && findPrizes(tournament, entries.length)[place - 1]) ?? {}
  // It is paid when the tournament ends.
  const amount = tournament?.finished_at ? entry.prize_amount : brings
  const prize = formatPrize({ amount, points: pointsFor(amount), tickets })
  // Each player who still comes moves it back.
  const isFinal = !tournament || !isEntryOpen(tournament) || entries.length >= tournament.max_players
  // A medal is held back while the place can still change: third place with entry open reads "Пока
  // 3-е место" and has no medal or icon.
  const mark = isFinal && MARKS[place - 1]
  const isGoingOn = tournament && isInPlay(tournament.status)
  const hunter = entries.find(({ player_id }) => player_id === entry.eliminated_by)
  const endedBy = findEndByHand(entry)
  // Closing stores the current news, and the dialog is open while the two differ. For a ticket
  // winner the news turns from 'place' to 'ticket' when finished_at is set, which opens it once
  // more. Without tickets it stays 'place', so a closed dialog stays closed.
  const news = tickets > 0 && tournament?.finished_at ? 'ticket' : 'place'
  const close = () => setRead(news)
  const Icon = isFinal && ICONS[place - 1]
  return (
    <Modal
      opened={read !== news && !isCovered}
      onClose={close}
      size="24rem"
      centered
      title={entry.tournament.name}
    >
      <div
        className={classes.end}
        data-outcome={place === 1 ? 'gold' : mark ? 'silver' : prize ? 'paid' : undefined}
      >
        {Icon ? <Icon size={56} aria-hidden /> : <span className="display">{place}</span>}
        <h2>{mark ? `${mark} ${place}-е место!` : `${isFinal ? '' : 'Пока '}${place}-е место`}</h2>
        <p>
          из {counted(entries.length, OF_PARTICIPANTS)}
          {!isFinal && ', запись ещё открыта'}
        </p>
        {endedBy && <p>{endedBy}</p>}
        {hunter && place > 1 && <p>Вас выбил: {entrantName(hunter)}</p>}
        {prize ? (
          <p className={classes.prize}>
            Ваш выигрыш: <b>{prize}</b>
          </p>
        ) : (
          <p>К сожалению, вы не попали в призовую зону</p>
        )}
        {entry.bounty_collected > 0 && (
          <p className={classes.prize}>
            Баунти: <b>{formatNumber(entry.bounty_collected)} 💎</b>
          </p>
        )}
        {news === 'ticket' && (
          <p>
            🎟️ Входы на офлайн турниры ждут в «
            <Anchor component={Link} to="/online-poker?part=tickets">
              Моих билетах
            </Anchor>
            »
          </p>
        )}
        <div className={classes.answers}>
          {isGoingOn && (
            <Button size="lg" onClick={close}>
              Наблюдать
            </Button>
          )}
          <Button size="lg" variant={isGoingOn ? 'default' : 'filled'} component={Link} to="/online-poker">
            В лобби
          </Button>
        </div>
        {!isGoingOn && place <= SHOWN_RESULTS && (
          <Button
            variant="subtle"
            color="gray"
            onClick={() => {
              // Marked as read first. Otherwise the overlay, covered while the results are open,
              // would come back as soon as they are closed.
              close()
              onResults()
            }}
          >
            Посмотреть итоговые результаты →
          </Button>
        )}
      </div>
    </Modal>
  )
}
