/*
 * Adapts the tab's props to rating management, passing on the selected tournament alone.
 */
import { RatingManagement } from '../results/ratings/hub/RatingManagement.tsx'
import type { DirectorPanel } from './tabs.ts'

const RatingsTab = ({ selectedTournament }: DirectorPanel) => (
  <RatingManagement selectedTournament={selectedTournament} />
)

export default RatingsTab
