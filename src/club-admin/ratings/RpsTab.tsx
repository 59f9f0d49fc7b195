/*
 * Shows the RPS settings of the selected tournament. Without a selection it shows NoTournaments
 * instead, which gets openTab from the panel.
 */
import { IntegratedRpsSettings } from '@/tournament/results/settings/IntegratedRpsSettings.tsx'
import { NoTournaments } from '../NoTournaments.tsx'
import type { ClubTournamentPanel } from '../with-tournaments.tsx'

const RpsTab = ({ selectedTournament, openTab }: ClubTournamentPanel) =>
  selectedTournament ? (
    <IntegratedRpsSettings selectedTournament={selectedTournament} />
  ) : (
    <NoTournaments openTab={openTab} />
  )

export default RpsTab
