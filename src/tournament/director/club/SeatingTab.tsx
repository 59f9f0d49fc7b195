/*
 * Gives the seating board the whole useEnding result as one prop, and a callback that opens the
 * players tab.
 */
import ClubTableSeating from '../../seating/board/ClubTableSeating.tsx'
import type { ClubDirectorPanel } from './tabs.ts'
import { useEnding } from './use-ending.ts'

export default function SeatingTab({ tournament, entries, openTab }: ClubDirectorPanel) {
  const ending = useEnding(tournament)
  return (
    <ClubTableSeating
      tournament={tournament}
      entries={entries}
      ending={ending}
      onOpenPlayers={() => openTab.open('players')}
    />
  )
}
