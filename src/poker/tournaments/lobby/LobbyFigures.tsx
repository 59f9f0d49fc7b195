import { ActionIcon } from '@mantine/core'
import { RefreshCw } from 'lucide-react'
import { Figures } from '@/ui/Figures.tsx'
import { formatKnown } from '@/ui/format.ts'
import classes from './Lobby.module.css'
import type { Satellites } from './use-satellites.ts'

interface LobbyFiguresProps {
  satellites: Satellites
  tickets: number | undefined
}

export const LobbyFigures = ({ satellites: { query, players }, tickets }: LobbyFiguresProps) => (
  <div className={classes.stats}>
    <Figures
      items={[
        ['Турниров', formatKnown(query.data?.length)],
        ['Игроков', formatKnown(query.data && players)],
        ['Билетов', formatKnown(tickets)],
      ]}
    />
    <ActionIcon aria-label="Обновить" loading={query.isFetching} onClick={() => query.refetch()}>
      <RefreshCw size={20} />
    </ActionIcon>
  </div>
)
