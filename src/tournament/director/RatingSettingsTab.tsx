/*
 * Adapts the tab's props to the rating settings, passing on the selected tournament alone.
 */
import { IntegratedRpsSettings } from '../results/settings/IntegratedRpsSettings.tsx'
import type { DirectorPanel } from './tabs.ts'

const RatingSettingsTab = ({ selectedTournament }: DirectorPanel) => (
  <IntegratedRpsSettings selectedTournament={selectedTournament} />
)

export default RatingSettingsTab
