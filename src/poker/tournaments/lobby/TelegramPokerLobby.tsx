/*
 * Puts one satellite forward as a large card and lists the rest below it, the open ones first and
 * the running ones after them. Both sections share one row renderer, and the steps object passes
 * through it to the action button of each row.
 */
import { RowList } from '@/ui/lists/RowList.tsx'
import type { ListedTournament } from '../queries.ts'
import { SatelliteFeaturedCard } from './satellites/SatelliteFeaturedCard.tsx'
import { SatelliteListCard } from './satellites/SatelliteListCard.tsx'
import { SatelliteSection } from './satellites/SatelliteSection.tsx'
import type { Satellites } from './satellites/use-satellites.ts'

/** The online satellites in one column: the next tournament is large, the others are rows. */
export function TelegramPokerLobby({ open, live, steps }: Satellites) {
  // An open tournament goes before a live one, and within a list the first wins. With both lists
  // empty this is undefined and no large card is drawn.
  const featured = open[0] ?? live[0]
  // Compares by reference, so the featured tournament must be the very object from these lists; a
  // copy of it would show up twice.
  const others = (list: ListedTournament[]) => list.filter((tournament) => tournament !== featured)
  const rows = (list: ListedTournament[]) => (
    <RowList rows={list}>
      {(tournament) => <SatelliteListCard key={tournament.id} tournament={tournament} steps={steps} />}
    </RowList>
  )
  return (
    <>
      {featured && <SatelliteFeaturedCard tournament={featured} steps={steps} />}
      <SatelliteSection list={others(open)}>{rows}</SatelliteSection>
      <SatelliteSection isLive list={others(live)}>
        {rows}
      </SatelliteSection>
    </>
  )
}
