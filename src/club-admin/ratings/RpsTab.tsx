import { IntegratedRpsSettings } from '@/tournament/results/settings/IntegratedRpsSettings.tsx'
import { NoTournaments } from '../NoTournaments.tsx'
import type { ClubTournamentsPanel } from '../with-tournaments.tsx'

const RpsTab = ({ selectedTournament, openTab }: ClubTournamentsPanel) =>
  selectedTournament ? (
    <IntegratedRpsSettings selectedTournament={selectedTournament} />
  ) : (
    <NoTournaments openTab={openTab} />
  )

export default RpsTab
