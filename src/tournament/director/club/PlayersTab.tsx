/*
 * Connects the players panel to the tab's details, where the open part is kept; the key remounts
 * the panel when the tournament changes.
 */
import { ClubTDPlayersTab } from '../../seating/panels/ClubTDPlayersTab.tsx'
import type { ClubDirectorPanel } from './tabs.ts'

export default function PlayersTab({ tournament, entries, openTab }: ClubDirectorPanel) {
  return (
    <ClubTDPlayersTab
      key={tournament.id}
      tournament={tournament}
      entries={entries}
      part={openTab.details.part}
      onPartChange={(part) => openTab.setDetails({ part })}
    />
  )
}
