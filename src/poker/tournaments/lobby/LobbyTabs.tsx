import { Stack } from '@mantine/core'
import { Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import type { OpenTable } from '../open-table.ts'
import { CashTables } from './CashTables.tsx'
import { MyActiveTournaments } from './MyActiveTournaments.tsx'
import { SatelliteHowItWorks } from './SatelliteHowItWorks.tsx'
import type { Satellites } from './satellites/use-satellites.ts'
import { TicketsTab } from './TicketsTab.tsx'
import { named, useLobbyTab } from './use-lobby-tab.ts'

export interface LobbyProps {
  /** Empty for a visitor. */
  playerId: string
  satellites: Satellites
  openTable: OpenTable
}

interface LobbyTabsProps extends LobbyProps {
  gap: 'lg' | 'xl'
  /** Stands where the tournaments will be. */
  waiting: ReactNode
  /** What is said while there are none. */
  comingSoon: string
  /** The tournaments, as large as the screen allows. */
  children: ReactNode
  /** Below everything else. */
  foot?: ReactNode
  /** The player's hands, where there is room for them. */
  history?: ReactNode
}

/** What every lobby of online satellites has, around its tournaments. */
export function LobbyTabs(props: LobbyTabsProps) {
  const now = useNow()
  const { playerId, satellites, openTable, gap, waiting, comingSoon, children, foot, history } = props
  const { query } = satellites
  const { data: tickets } = useTournamentTickets(playerId)
  const [tab, chooseTab] = useLobbyTab()
  return (
    <PanelTabs
      label="Лобби"
      value={tab}
      onChange={chooseTab}
      tabs={[
        {
          id: 'satellites',
          label: named('Сателлиты', query.data?.length),
          content: (
            <Stack gap={gap}>
              <MyActiveTournaments playerId={playerId} onJoinTable={openTable} />
              <QueryState
                query={query}
                waiting={waiting}
                empty={<EmptyState icon={Trophy} title="Турниров пока нет" text={comingSoon} />}
              >
                {() => children}
              </QueryState>
              <CashTables playerId={playerId} openTable={openTable} />
              <SatelliteHowItWorks />
              {foot}
            </Stack>
          ),
        },
        {
          id: 'tickets',
          label: named('Мои билеты', countActiveTickets(tickets, now)),
          content: <TicketsTab playerId={playerId} toSatellites={() => chooseTab('satellites')} />,
        },
        ...(history ? [{ id: 'history', label: 'История рук', content: history }] : []),
      ]}
    />
  )
}
