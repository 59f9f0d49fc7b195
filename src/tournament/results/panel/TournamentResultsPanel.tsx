import { useState } from 'react'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import type { Tournament } from '../../record/queries.ts'
import { isFinished } from '../../record/statuses.ts'
import { FinishedResults } from './FinishedResults.tsx'
import { RatingFigures } from './RatingFigures.tsx'
import { RecentGames } from './RecentGames.tsx'
import { SelectedResults } from './SelectedResults.tsx'
import { TopPlayers } from './TopPlayers.tsx'

interface TournamentResultsPanelProps {
  selectedTournament: Tournament | undefined
  /** Lists the finished tournaments of this club; otherwise those of the selected tournament's club. */
  clubId?: string | null
  /** Where it stands below something else. */
  title?: string
}

/** What tournaments have left: the selected one's results, and the figures of all of them. */
export function TournamentResultsPanel({ selectedTournament, clubId, title }: TournamentResultsPanelProps) {
  const [chosen, setPart] = useState<string>()
  // Above it stands already that this one has no results yet.
  const isToCome = title && selectedTournament && !isFinished(selectedTournament.status)
  const part = chosen ?? (isToCome ? 'finished' : 'results')
  return (
    <div data-repeated={(title && part === 'results') || undefined}>
      <PanelTabs
        label="Результаты турниров"
        title={title}
        value={part}
        onChange={setPart}
        tabs={[
          {
            id: 'finished',
            label: 'Завершённые',
            content: <FinishedResults clubId={clubId ?? selectedTournament?.clan_id} />,
          },
          {
            id: 'results',
            label: 'Результаты',
            content: <SelectedResults tournament={selectedTournament} />,
          },
          { id: 'leaderboard', label: 'Лидерборд', content: <TopPlayers /> },
          { id: 'recent', label: 'Недавние', content: <RecentGames /> },
          { id: 'figures', label: 'Статистика', content: <RatingFigures /> },
        ]}
      />
    </div>
  )
}
