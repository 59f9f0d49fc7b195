/*
 * Lays the satellites out as card grids in two sections, those in play above those that are open.
 * The lists come in ready from the caller, and a card's details open through the shared hook.
 */
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import type { ListedTournament } from '../queries.ts'
import { SatelliteCard } from './satellites/SatelliteCard.tsx'
import { SatelliteSection } from './satellites/SatelliteSection.tsx'
import { useOpenTournament } from './satellites/TournamentInAddress.tsx'
import type { Satellites } from './satellites/use-satellites.ts'

/** The online satellites where there is room for cards. */
export function DesktopLobby({ open, live, steps }: Satellites) {
  const details = useOpenTournament()
  // Handed to both sections as their child function, so a section supplies the list and the cards
  // look alike in either.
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
      <SatelliteSection isLive list={live}>
        {cards}
      </SatelliteSection>
      <SatelliteSection list={open}>{cards}</SatelliteSection>
    </>
  )
}
