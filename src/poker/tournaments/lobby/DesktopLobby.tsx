import { WaitingRows } from '@/ui/feedback/States.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { HandHistory } from '../../hands/HandHistory.tsx'
import type { ListedTournament } from '../queries.ts'
import { type LobbyProps, LobbyTabs } from './LobbyTabs.tsx'
import { SatelliteCard } from './satellites/SatelliteCard.tsx'
import { SatelliteSection } from './satellites/SatelliteSection.tsx'
import { useOpenTournament } from './satellites/TournamentInAddress.tsx'

/** The lobby of online satellites where there is room for cards. */
export function DesktopLobby(lobby: LobbyProps) {
  const { open, live, steps } = lobby.satellites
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
    <LobbyTabs
      {...lobby}
      gap="xl"
      waiting={<WaitingRows count={2} height="14rem" />}
      comingSoon="Новые сателлиты появятся совсем скоро!"
      history={<HandHistory playerId={lobby.playerId} />}
    >
      <SatelliteSection isLive list={live}>
        {cards}
      </SatelliteSection>
      <SatelliteSection list={open}>{cards}</SatelliteSection>
    </LobbyTabs>
  )
}
