/*
 * Builds the tabbed part of the lobby: satellites with cash tables, the player's tickets and, on a
 * wide screen, his hands. The list of satellites is read by the caller and passed down whole,
 * while the sections for own tournaments and cash tables read their own data. Which tab is shown
 * lives in useLobbyTab, and the tickets tab can switch it back to the satellites. The width picks
 * the list component, the spacing, the placeholders and some of the words.
 */
import { Stack, Text } from '@mantine/core'
import { Trophy } from 'lucide-react'
import { useNow } from '@/core/device/use-now.ts'
import { useTournamentTickets } from '@/profile/tickets/queries.ts'
import { countActiveTickets } from '@/profile/tickets/tickets.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { HandHistory } from '../../hands/HandHistory.tsx'
import type { OpenTable } from '../open-table.ts'
import { CashTables } from './CashTables.tsx'
import { DesktopLobby } from './DesktopLobby.tsx'
import { MyActiveTournaments } from './MyActiveTournaments.tsx'
import { SatelliteHowItWorks } from './SatelliteHowItWorks.tsx'
import type { Satellites } from './satellites/use-satellites.ts'
import { TelegramPokerLobby } from './TelegramPokerLobby.tsx'
import { TicketsTab } from './TicketsTab.tsx'
import { named, useLobbyTab } from './use-lobby-tab.ts'

/**
 * Shared by both widths; isWide is added apart, since it is the caller that measures the screen.
 */
export interface LobbyProps {
  /** Empty for a visitor. */
  playerId: string
  satellites: Satellites
  openTable: OpenTable
}

/** The tournaments, the player's tickets and his hands. Cards, rows and words are those that the screen has room for. */
export function LobbyTabs({ playerId, satellites, openTable, isWide }: LobbyProps & { isWide: boolean }) {
  const now = useNow()
  // Taken out for the tab's count and the loading states; the lists themselves get the whole
  // object below.
  const { query } = satellites
  const { data: tickets } = useTournamentTickets(playerId)
  const [tab, chooseTab] = useLobbyTab()
  // Both components take the same satellites as props, so either can stand in the same place. They
  // are different types to React: when the width changes, the old one is unmounted and whatever
  // state it held goes with it. That is why anything that must outlive a turned device belongs
  // further up.
  const Tournaments = isWide ? DesktopLobby : TelegramPokerLobby
  // The own tournaments and the cash tables stand outside QueryState, so they can appear even
  // while the satellites are loading, have failed or are none. The id 'satellites' is used twice,
  // for the tab and for the way back from the tickets, and the two must stay the same. The history
  // tab is spread in from an array, which leaves no empty slot among the tabs on a narrow screen.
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
            <Stack gap={isWide ? 'xl' : 'lg'}>
              <MyActiveTournaments playerId={playerId} onJoinTable={openTable} />
              <QueryState
                query={query}
                waiting={
                  isWide ? (
                    <WaitingRows count={2} height="14rem" />
                  ) : (
                    <WaitingRows count={3} height="8rem" label="Загрузка лобби..." />
                  )
                }
                empty={
                  <EmptyState
                    icon={Trophy}
                    title="Турниров пока нет"
                    text={
                      isWide
                        ? 'Новые сателлиты появятся совсем скоро!'
                        : 'Следите за расписанием — новые бесплатные сателлиты появятся совсем скоро!'
                    }
                  />
                }
              >
                {() => <Tournaments {...satellites} />}
              </QueryState>
              <CashTables playerId={playerId} openTable={openTable} />
              <SatelliteHowItWorks />
              {!isWide && (
                <Text size="sm" c="dimmed" ta="center">
                  Каждую неделю новые сателлиты
                </Text>
              )}
            </Stack>
          ),
        },
        {
          id: 'tickets',
          label: named('Мои билеты', countActiveTickets(tickets, now)),
          content: <TicketsTab playerId={playerId} toSatellites={() => chooseTab('satellites')} />,
        },
        ...(isWide
          ? [{ id: 'history', label: 'История рук', content: <HandHistory playerId={playerId} /> }]
          : []),
      ]}
    />
  )
}
