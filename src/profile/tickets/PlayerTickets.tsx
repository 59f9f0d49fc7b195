/*
 * Lists a player's tickets for offline tournaments and lets an active one be spent. PlayerTickets
 * reads them through useTournamentTickets, and QueryState chooses between the waiting text, the
 * card for a player without tickets and the list. One value of now is handed down, so the count in
 * the title and the state of each ticket are judged for the same moment. TicketItem draws the
 * state it is given and reports a press; Tickets then opens its single dialog for that ticket.
 */
import { Badge, Button } from '@mantine/core'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { useNow } from '@/core/device/use-now.ts'
import { knownOnPlatform } from '@/core/site/own-address.ts'
import { useSite } from '@/core/site/site.ts'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatAgo, formatDate, formatShortDate } from '@/ui/text/format.ts'
import classes from './PlayerTickets.module.css'
import { type TournamentTicket, useTournamentTickets } from './queries.ts'
import { SpendTicketDialog } from './SpendTicketDialog.tsx'
import { countTicketEntries, getTicketState, type TicketState } from './tickets.ts'

/**
 * Russian noun forms in the order that goes with 1, 2 and 5: 1 вход, 2 входа, 5 входов.
 * OPEN_ENTRIES keeps the same order.
 */
const ENTRIES = ['вход', 'входа', 'входов'] as const
const OPEN_ENTRIES = ['вход доступен', 'входа доступно', 'входов доступно'] as const

/**
 * Keyed by the computed TicketState, not by the stored status, so a new state won't compile until
 * it has a label and a colour here.
 */
const BADGES: Record<TicketState, [label: string, color: string]> = {
  active: ['Активен', 'live'],
  used: ['Использован', 'gray'],
  expired: ['Истёк', 'gray'],
}

interface PlayerTicketsProps {
  playerId: string
  /** Nothing else around them leads to online poker. */
  leadsOnline?: boolean
}

/** Entries to live tournaments that a player has won online. */
export default function PlayerTickets({ playerId, leadsOnline }: PlayerTicketsProps) {
  const now = useNow()
  const isElsewhere = !useSite().hasScreen('/online-poker')
  // A site without its own online poker screen links to the address from knownOnPlatform. The same
  // flag sets reloadDocument on the button, because the client router can't render a page that
  // this site doesn't have.
  const onlinePoker = isElsewhere ? knownOnPlatform('/online-poker') : '/online-poker'
  return (
    <QueryState
      query={useTournamentTickets(playerId)}
      waiting={<WaitingState text="Загрузка билетов..." />}
      empty={
        <Card
          title="Нет входов на офлайн турниры"
          caption="Выигрывайте в онлайн турнирах, чтобы получить входы!"
          to={onlinePoker}
          isElsewhere={isElsewhere}
          actions={<strong>Играть</strong>}
        />
      }
    >
      {(tickets) => (
        <Tickets playerId={playerId} tickets={tickets} now={now}>
          {leadsOnline && (
            <Button component={Link} to={onlinePoker} reloadDocument={isElsewhere} variant="default">
              Онлайн-покер
            </Button>
          )}
        </Tickets>
      )}
    </QueryState>
  )
}

interface TicketsProps {
  playerId: string
  tickets: TournamentTicket[]
  now: number
  /** The way to more of them. */
  children: ReactNode
}

function Tickets({ playerId, tickets, now, children }: TicketsProps) {
  // One dialog serves the whole list: the ticket passed to open becomes its subject, and the
  // dialog gets that ticket's id.
  const spending = useDialog<TournamentTicket>('ticket')
  // Adds up entries, not tickets: two active ones with 2 and 1 entries give 3, while used and
  // expired ones add nothing. At zero the title falls back to a plain word and the caption is left
  // out.
  const available = countTicketEntries(tickets, now)
  return (
    <Card
      title={available ? counted(available, OPEN_ENTRIES) : 'Билеты'}
      caption={available > 0 && 'Для участия в офлайн турнирах'}
      footer={children}
    >
      <ul className={classes.tickets}>
        {tickets.map((ticket) => (
          <TicketItem
            key={ticket.id}
            ticket={ticket}
            state={getTicketState(ticket, now)}
            onSpend={() => spending.open(ticket)}
          />
        ))}
      </ul>
      <SpendTicketDialog
        playerId={playerId}
        ticketId={spending.subject?.id ?? ''}
        opened={spending.isOpen}
        onClose={spending.close}
      />
    </Card>
  )
}

interface TicketItemProps {
  ticket: TournamentTicket
  state: TicketState
  onSpend: () => void
}

function TicketItem({ ticket, state, onSpend }: TicketItemProps) {
  // A used ticket may have an entry_count of 0. The heading raises that to 1 so that it still
  // names an entry, while the figures below show the stored number.
  const { id, entry_count, finish_position, issued_at, expires_at, used_at, source } = ticket
  const [label, color] = BADGES[state]
  return (
    <li className={classes.ticket} data-state={state}>
      <div className={classes.head}>
        <strong>{counted(Math.max(1, entry_count), ENTRIES)} на офлайн</strong>
        <Badge color={color}>{label}</Badge>
      </div>
      <p>
        {source?.name} · {finish_position} место <span>#{id.slice(-8).toUpperCase()}</span>
      </p>
      <Figures
        isPlain
        items={[
          ['Место', finish_position],
          ['Входов', entry_count],
          ['Дата', formatShortDate(issued_at)],
        ]}
      />
      {state === 'active' && expires_at && <p>Истекает {formatAgo(expires_at)}</p>}
      {state === 'active' && (
        <Button variant="default" onClick={onSpend}>
          Записаться на турнир
        </Button>
      )}
      {state === 'used' && used_at && <p>Использован {formatDate(used_at)}</p>}
    </li>
  )
}
