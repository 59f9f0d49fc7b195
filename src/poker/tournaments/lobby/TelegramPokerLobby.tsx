import { Text } from '@mantine/core'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import type { ListedTournament } from '../queries.ts'
import { type LobbyProps, LobbyTabs } from './LobbyTabs.tsx'
import { SatelliteFeaturedCard } from './satellites/SatelliteFeaturedCard.tsx'
import { SatelliteListCard } from './satellites/SatelliteListCard.tsx'
import { SatelliteSection } from './satellites/SatelliteSection.tsx'

/** The lobby of online satellites in one column: the next tournament is large, the others are rows. */
export function TelegramPokerLobby(lobby: LobbyProps) {
  const { open, live, steps } = lobby.satellites
  const featured = open[0] ?? live[0]
  const others = (list: ListedTournament[]) => list.filter((tournament) => tournament !== featured)
  const rows = (list: ListedTournament[]) => (
    <RowList rows={list}>
      {(tournament) => <SatelliteListCard key={tournament.id} tournament={tournament} steps={steps} />}
    </RowList>
  )
  return (
    <LobbyTabs
      {...lobby}
      gap="lg"
      waiting={<WaitingRows count={3} height="8rem" label="Загрузка лобби..." />}
      comingSoon="Следите за расписанием — новые бесплатные сателлиты появятся совсем скоро!"
      foot={
        <Text size="sm" c="dimmed" ta="center">
          Каждую неделю новые сателлиты
        </Text>
      }
    >
      {featured && <SatelliteFeaturedCard tournament={featured} steps={steps} />}
      <SatelliteSection list={others(open)}>{rows}</SatelliteSection>
      <SatelliteSection isLive list={others(live)}>
        {rows}
      </SatelliteSection>
    </LobbyTabs>
  )
}
