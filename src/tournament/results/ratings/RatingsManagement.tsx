/*
 * Puts the manual corrections into three tabs: ratings, import and results. `clubId` narrows the
 * first two to a club and adds `LeftEvenings` under the results, while the results themselves
 * follow the selected tournament. The import tab is the one marked with `keepsInput`.
 */
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { LeftEvenings } from './LeftEvenings.tsx'
import { RatedPlayers } from './RatedPlayers.tsx'
import { RatingImport } from './RatingImport.tsx'
import { ResultsCorrection, type SelectedTournament } from './ResultsCorrection.tsx'

interface RatingsManagementProps {
  /**
   * Read by the results tab alone; `undefined` makes it ask for a tournament.
   */
  selectedTournament: SelectedTournament | undefined
  /** Its members' ratings there; without one the players' own. */
  clubId?: string
}

/** Where ratings and results are corrected by hand. */
export const RatingsManagement = ({ selectedTournament, clubId }: RatingsManagementProps) => (
  <PanelTabs
    label="Корректировки"
    tabs={[
      { id: 'ratings', label: 'Рейтинги', content: <RatedPlayers clubId={clubId} /> },
      { id: 'import', label: 'Импорт', content: <RatingImport clubId={clubId} />, keepsInput: true },
      {
        id: 'results',
        label: 'Результаты',
        content: (
          <>
            <ResultsCorrection tournament={selectedTournament} />
            {clubId && <LeftEvenings clubId={clubId} />}
          </>
        ),
      },
    ]}
  />
)
