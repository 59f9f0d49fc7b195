import { Badge } from '@mantine/core'
import { Card } from '@/ui/Card.tsx'
import { Figures } from '@/ui/Figures.tsx'
import { counted, formatAgo, formatDate, formatShortDate } from '@/ui/format.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { WaitingState } from '@/ui/States.tsx'
import classes from './PlayerTickets.module.css'
import { type TournamentTicket, useTickets } from './queries.ts'
import { countTicketEntries, getTicketState, type TicketState } from './tickets.ts'

const ENTRIES = ['вход', 'входа', 'входов'] as const

const BADGES: Record<TicketState, [label: string, color: string]> = {
  active: ['Активен', 'live'],
  used: ['Использован', 'gray'],
  expired: ['Истёк', 'gray'],
}

/** Entries to live tournaments that a player has won online. */
export default function PlayerTickets({ playerId }: { playerId: string }) {
  return (
    <QueryState
      query={useTickets(playerId)}
      waiting={<WaitingState text="Загрузка билетов..." />}
      empty={
        <Card
          title="Нет входов на офлайн турниры"
          caption="Выигрывайте в онлайн турнирах, чтобы получить входы!"
        />
      }
    >
      {(tickets) => <Tickets tickets={tickets} now={new Date()} />}
    </QueryState>
  )
}

function Tickets({ tickets, now }: { tickets: TournamentTicket[]; now: Date }) {
  const available = countTicketEntries(tickets, now)
  return (
    <Card
      title={available ? `${counted(available, ENTRIES)} доступно` : 'Билеты'}
      caption={available > 0 && 'Для участия в офлайн турнирах'}
    >
      <ul className={classes.tickets}>
        {tickets.map((ticket) => (
          <TicketItem key={ticket.id} ticket={ticket} state={getTicketState(ticket, now)} />
        ))}
      </ul>
    </Card>
  )
}

function TicketItem({ ticket, state }: { ticket: TournamentTicket; state: TicketState }) {
  const { id, entry_count, finish_position, issued_at, expires_at, used_at, source } = ticket
  const [label, color] = BADGES[state]
  return (
    <li className={classes.ticket} data-state={state}>
      <div className={classes.head}>
        <strong>{counted(Math.max(1, entry_count), ENTRIES)} на офлайн</strong>
        <Badge variant="light" color={color}>
          {label}
        </Badge>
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
      {state === 'used' && used_at && <p>Использован {formatDate(used_at)}</p>}
    </li>
  )
}
