/*
 * Shows the analysis panel for the selected tournament, passing on only its id, or an empty state
 * that asks for a choice when none is selected.
 */
import { ChartNoAxesCombined } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { AnalysisPanel } from '../results/analysis/AnalysisPanel.tsx'
import type { DirectorPanel } from './tabs.ts'

const AnalysisTab = ({ selectedTournament }: DirectorPanel) =>
  selectedTournament ? (
    <AnalysisPanel tournamentId={selectedTournament.id} />
  ) : (
    <EmptyState icon={ChartNoAxesCombined} title="Турнир не выбран" text="Выберите турнир для анализа" />
  )

export default AnalysisTab
