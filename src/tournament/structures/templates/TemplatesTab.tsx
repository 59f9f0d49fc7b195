import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { BlindStructureTemplates } from './BlindStructureTemplates.tsx'
import { TournamentTemplates } from './TournamentTemplates.tsx'

/** What recurring tournaments are made from: a club's, or the platform's without one. */
export const TemplatesTab = ({ clubId }: { clubId?: string }) => (
  <PanelTabs
    label="Шаблоны"
    tabs={[
      { id: 'tournaments', label: 'Шаблоны', content: <TournamentTemplates clubId={clubId} /> },
      { id: 'structures', label: 'Структуры', content: <BlindStructureTemplates clubId={clubId} /> },
    ]}
  />
)
