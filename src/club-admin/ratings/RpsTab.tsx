import { Trophy } from 'lucide-react'
import { IntegratedRpsSettings } from '@/tournament/results/settings/IntegratedRpsSettings.tsx'
import { EmptyState } from '@/ui/States.tsx'
import type { ClubTournamentsPanel } from '../with-tournaments.tsx'

const RpsTab = ({ selectedTournament }: ClubTournamentsPanel) =>
  selectedTournament ? (
    <IntegratedRpsSettings selectedTournament={selectedTournament} />
  ) : (
    <EmptyState icon={Trophy} title="Нет доступных турниров" />
  )

export default RpsTab
