import { ClubTDPlayersTab } from '../../seating/panels/ClubTDPlayersTab.tsx'
import type { ClubDirectorPanel } from './tabs.ts'

export default function PlayersTab({ tournament, registrations, openTab }: ClubDirectorPanel) {
  return (
    <ClubTDPlayersTab
      tournament={tournament}
      registrations={registrations}
      part={openTab.details.part}
      onPartChange={(part) => openTab.setDetails({ part })}
    />
  )
}
