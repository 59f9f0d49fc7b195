import { Stack, Text } from '@mantine/core'
import { Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import type { ListedTournament } from '../queries.ts'
import { CashTables } from './CashTables.tsx'
import { LobbyHero } from './LobbyHero.tsx'
import { MyActiveTournaments } from './MyActiveTournaments.tsx'
import { SatelliteFeaturedCard } from './SatelliteFeaturedCard.tsx'
import { SatelliteHowItWorks } from './SatelliteHowItWorks.tsx'
import { SatelliteListCard } from './SatelliteListCard.tsx'
import { SatelliteSection } from './SatelliteSection.tsx'
import { TicketsTab } from './TicketsTab.tsx'
import { named, useLobbyTab } from './use-lobby-tab.ts'
import type { Satellites } from './use-satellites.ts'

export interface LobbyProps {
  /** Empty for a visitor. */
  playerId: string
  satellites: Satellites
  openTable: (tableId: string) => void
}

interface TelegramPokerLobbyProps extends LobbyProps {
  /** What somebody has to do first. */
  children?: ReactNode
}

/** The lobby of online satellites in one column. */
export function TelegramPokerLobby(props: TelegramPokerLobbyProps) {
  const { playerId, satellites, openTable, children } = props
  const { query, open, live, steps } = satellites
  const { data: tickets } = useTournamentTickets(playerId)
  const active = countActiveTickets(tickets)
  const [tab, chooseTab] = useLobbyTab()
  const featured = open[0] ?? live[0]
  const others = (list: ListedTournament[]) => list.filter((tournament) => tournament !== featured)
  const rows = (list: ListedTournament[]) => (
    <RowList rows={list}>
      {(tournament) => <SatelliteListCard key={tournament.id} tournament={tournament} steps={steps} />}
    </RowList>
  )
  return (
    <>
      <LobbyHero />
      {children}
      <PanelTabs
        label="Лобби"
        value={tab}
        onChange={chooseTab}
        tabs={[
          {
            id: 'satellites',
            label: named('Сателлиты', query.data?.length),
            content: (
              <Stack gap="lg">
                {playerId && <MyActiveTournaments playerId={playerId} onJoinTable={openTable} />}
                <QueryState
                  query={query}
                  waiting={<WaitingRows count={3} height="8rem" label="Загрузка лобби..." />}
                  empty={
                    <EmptyState
                      icon={Trophy}
                      title="Турниров пока нет"
                      text="Следите за расписанием — новые бесплатные сателлиты появятся совсем скоро!"
                    />
                  }
                >
                  {() => (
                    <>
                      {featured && <SatelliteFeaturedCard tournament={featured} steps={steps} />}
                      <SatelliteSection list={others(open)}>{rows}</SatelliteSection>
                      <SatelliteSection isLive list={others(live)}>
                        {rows}
                      </SatelliteSection>
                    </>
                  )}
                </QueryState>
                <CashTables playerId={playerId} openTable={openTable} />
                <SatelliteHowItWorks />
                <Text size="sm" c="dimmed" ta="center">
                  Каждую неделю новые сателлиты
                </Text>
              </Stack>
            ),
          },
          {
            id: 'tickets',
            label: named('Мои билеты', active),
            content: <TicketsTab playerId={playerId} toSatellites={() => chooseTab('satellites')} />,
          },
        ]}
      />
    </>
  )
}
