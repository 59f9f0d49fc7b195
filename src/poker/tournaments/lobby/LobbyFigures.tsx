/*
 * Shows the lobby's counts of tournaments, players and tickets, either as a strip with a refresh
 * button or as a fuller set in the side column. The tournament figures come from the satellites
 * that the caller has read, the tickets from a query of its own. Values not yet read are passed on
 * as undefined, so that formatKnown can tell them from a real zero.
 */
import { ActionIcon } from '@mantine/core'
import { type LucideIcon, Radio, RefreshCw, Ticket, Trophy, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatKnown } from '@/ui/text/format.ts'
import classes from './Lobby.module.css'
import type { Satellites } from './satellites/use-satellites.ts'

interface LobbyFiguresProps {
  /** Empty for a visitor. */
  playerId: string
  satellites: Satellites
  /** Beside the strip that has the rest: there is room for those in play, and nothing to press. */
  isAside?: boolean
}

/**
 * A pair of label and content, as Figures takes its items; the label is the React key too, so
 * labels within one strip must differ.
 */
const figure = (label: string, Icon: LucideIcon, value: ReactNode) =>
  [
    label,
    <span key={label} className={classes.figure}>
      <Icon size={16} aria-hidden /> {value}
    </span>,
  ] as const

export function LobbyFigures({ playerId, satellites: { query, players, live }, isAside }: LobbyFiguresProps) {
  const now = useNow()
  const { data: tickets } = useTournamentTickets(playerId)
  // Guarded by query.data, because a count made before the list is read would look like a real
  // one.
  const playerCount = figure(isAside ? 'Всего игроков' : 'Игроков', Users, formatKnown(query.data && players))
  // A visitor has no tickets to wait for, so he gets 0 at once; for a player the figure stays
  // unknown until his tickets are read.
  const ticketCount = figure(
    'Билетов',
    Ticket,
    formatKnown(playerId ? tickets && countActiveTickets(tickets, now) : 0),
  )
  // The order differs by place: the side column puts tickets before players and adds those in
  // play. The button refetches the tournaments, not the tickets.
  return (
    <div className={classes.stats}>
      <Figures
        isPlain
        items={[
          figure('Турниров', Trophy, formatKnown(query.data?.length)),
          ...(isAside
            ? [ticketCount, playerCount, figure('LIVE сейчас', Radio, formatKnown(query.data && live.length))]
            : [playerCount, ticketCount]),
        ]}
      />
      {!isAside && (
        <ActionIcon aria-label="Обновить" loading={query.isFetching} onClick={() => query.refetch()}>
          <RefreshCw size={20} />
        </ActionIcon>
      )}
    </div>
  )
}
