import { Stack } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { HandHistory } from '../../hands/HandHistory.tsx'
import type { ListedTournament } from '../queries.ts'
import { CashTables } from './CashTables.tsx'
import { LobbyHero } from './LobbyHero.tsx'
import { MyActiveTournaments } from './MyActiveTournaments.tsx'
import { SatelliteCard } from './SatelliteCard.tsx'
import { SatelliteHowItWorks } from './SatelliteHowItWorks.tsx'
import { SatelliteSection } from './SatelliteSection.tsx'
import type { LobbyProps } from './TelegramPokerLobby.tsx'
import { TicketsTab } from './TicketsTab.tsx'
import { useOpenTournament } from './TournamentInAddress.tsx'
import { named, useLobbyTab } from './use-lobby-tab.ts'

/** The lobby of online satellites where there is room for cards. */
export function DesktopLobby({ playerId, satellites, openTable }: LobbyProps) {
  const { query, open, live, steps } = satellites
  const { data: tickets } = useTournamentTickets(playerId)
  const active = countActiveTickets(tickets)
  const [tab, chooseTab] = useLobbyTab()
  const details = useOpenTournament()
  const cards = (list: ListedTournament[]) => (
    <CardGrid items={list} minWidth="24rem">
      {(tournament) => (
        <SatelliteCard
          tournament={tournament}
          steps={steps}
          onOpenDetails={() => details.open(tournament.id)}
        />
      )}
    </CardGrid>
  )
  return (
    <>
      <LobbyHero />
      <PanelTabs
        label="Лобби"
        value={tab}
        onChange={chooseTab}
        tabs={[
          {
            id: 'satellites',
            label: named('Сателлиты', query.data?.length),
            content: (
              <Stack gap="xl">
                <MyActiveTournaments playerId={playerId} onJoinTable={openTable} />
                <QueryState
                  query={query}
                  waiting={<WaitingRows count={2} height="14rem" />}
                  empty={
                    <EmptyState
                      icon={Trophy}
                      title="Турниров пока нет"
                      text="Новые сателлиты появятся совсем скоро!"
                    />
                  }
                >
                  {() => (
                    <>
                      <SatelliteSection isLive list={live}>
                        {cards}
                      </SatelliteSection>
                      <SatelliteSection list={open}>{cards}</SatelliteSection>
                    </>
                  )}
                </QueryState>
                <CashTables playerId={playerId} openTable={openTable} />
                <SatelliteHowItWorks />
              </Stack>
            ),
          },
          {
            id: 'tickets',
            label: named('Мои билеты', active),
            content: <TicketsTab playerId={playerId} toSatellites={() => chooseTab('satellites')} />,
          },
          { id: 'history', label: 'История рук', content: <HandHistory playerId={playerId} /> },
        ]}
      />
    </>
  )
}
