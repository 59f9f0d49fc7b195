import { ActionIcon } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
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
}

export function LobbyFigures({ playerId, satellites: { query, players } }: LobbyFiguresProps) {
  const { data: tickets } = useTournamentTickets(playerId)
  return (
    <div className={classes.stats}>
      <Figures
        isPlain
        items={[
          ['Турниров', formatKnown(query.data?.length)],
          ['Игроков', formatKnown(query.data && players)],
          ['Билетов', formatKnown(playerId ? tickets && countActiveTickets(tickets) : 0)],
        ]}
      />
      <ActionIcon aria-label="Обновить" loading={query.isFetching} onClick={() => query.refetch()}>
        <RefreshCw size={20} />
      </ActionIcon>
    </div>
  )
}
