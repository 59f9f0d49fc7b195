import { ScanSearch } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { AutoTournamentAnalysisPanel } from '../../analysis/AutoTournamentAnalysisPanel.tsx'
import { RatingsManagement } from '../RatingsManagement.tsx'
import { AutomationTab, type RatingsScope } from './AutomationTab.tsx'
import { RatingSystemStatus } from './RatingSystemStatus.tsx'

/** Everything about ratings in one place, for a club or for the platform. */
export const RatingManagement = (props: RatingsScope) => (
  <PanelTabs
    label="Рейтинги"
    tabs={[
      { id: 'automation', label: 'Автоматизация', content: <AutomationTab {...props} /> },
      {
        id: 'setup',
        label: 'Авто-обработка',
        content: props.selectedTournament ? (
          <AutoTournamentAnalysisPanel
            key={props.selectedTournament.id}
            tournament={props.selectedTournament}
          />
        ) : (
          <EmptyState icon={ScanSearch} title="Выберите турнир для авто-обработки" />
        ),
      },
      {
        id: 'corrections',
        label: 'Корректировки',
        content: (
          <>
            <SectionHeading
              title="Ручные корректировки"
              caption="Индивидуальная корректировка рейтингов и результатов турниров"
            />
            <RatingsManagement {...props} />
          </>
        ),
      },
      { id: 'check', label: 'Проверка', content: <RatingSystemStatus /> },
    ]}
  />
)
