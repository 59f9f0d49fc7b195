import { TournamentResultsPanel } from '../results/panel/TournamentResultsPanel.tsx'
import type { DirectorPanel } from './tabs.ts'

const ResultsTab = ({ selectedTournament }: DirectorPanel) => (
  <TournamentResultsPanel key={selectedTournament?.id} selectedTournament={selectedTournament} />
)

export default ResultsTab
