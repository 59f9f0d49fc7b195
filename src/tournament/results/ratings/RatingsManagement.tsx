import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { RatedPlayers } from './RatedPlayers.tsx'
import { RatingImport } from './RatingImport.tsx'
import { ResultsCorrection, type SelectedTournament } from './ResultsCorrection.tsx'

interface RatingsManagementProps {
  selectedTournament: SelectedTournament | undefined
  /** Its members' ratings there; without one the players' own. */
  clanId?: string
}

/** Where ratings and results are corrected by hand. */
export const RatingsManagement = ({ selectedTournament, clanId }: RatingsManagementProps) => (
  <PanelTabs
    label="Корректировки"
    tabs={[
      { id: 'ratings', label: 'Рейтинги', content: <RatedPlayers clanId={clanId} /> },
      { id: 'import', label: 'Импорт', content: <RatingImport clanId={clanId} />, keepsInput: true },
      { id: 'results', label: 'Результаты', content: <ResultsCorrection tournament={selectedTournament} /> },
    ]}
  />
)
