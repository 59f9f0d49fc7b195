/*
 * Shows results for a tournament named in the tab's details, or else for the selected one.
 */
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { useTournament } from '../record/queries.ts'
import { TournamentResultsPanel } from '../results/panel/TournamentResultsPanel.tsx'
import type { DirectorPanel } from './tabs.ts'

/** Of the selected tournament, or of one from the archive that the address names. */
export default function ResultsTab({ selectedTournament, openTab }: DirectorPanel) {
  const { tournament: named } = openTab.details
  const archived = useTournament(named)
  // A named tournament wins over the selection. If its query yields null or undefined, the
  // selected tournament is shown in its place.
  if (named)
    return (
      <QueryState query={archived}>
        {(tournament) => (
          <TournamentResultsPanel key={named} selectedTournament={tournament ?? selectedTournament} />
        )}
      </QueryState>
    )
  return <TournamentResultsPanel key={selectedTournament?.id} selectedTournament={selectedTournament} />
}
