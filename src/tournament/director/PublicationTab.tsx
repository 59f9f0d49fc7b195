/*
 * Joins the current tournaments with the archived ones, current first, for the publication
 * manager, and gives it the archive's query key in its list of reloads.
 */
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { TournamentPublicationManager } from '../results/publication/TournamentPublicationManager.tsx'
import { archiveKey, useArchivedTournaments } from './queries.ts'
import type { DirectorPanel } from './tabs.ts'

export default function PublicationTab({ tournaments }: DirectorPanel) {
  return (
    <QueryState query={useArchivedTournaments()}>
      {(archived) => (
        <TournamentPublicationManager tournaments={[...tournaments, ...archived]} reloads={[archiveKey]} />
      )}
    </QueryState>
  )
}
