import type { ComponentType } from 'react'
import { type Tournament, useTournament } from '@/tournament/record/queries.ts'
import { QueryState } from '@/ui/QueryState.tsx'
import { type ClubTournament, useClubTournamentList } from './queries.ts'
import type { ClubPanel } from './tabs.ts'

export interface ClubTournamentsPanel extends ClubPanel {
  /** The newest first, with the columns that lists show. */
  tournaments: ClubTournament[]
  /** The one that runs, otherwise the newest; whole. */
  selectedTournament: Tournament | undefined
}

/** For the tabs that are about the club's tournaments: the first of them that is opened has the list read. */
export const withTournaments = (Screen: ComponentType<ClubTournamentsPanel>) =>
  function TournamentsTab(panel: ClubPanel) {
    const list = useClubTournamentList(panel.clanId)
    const selected = list.data?.find(({ status }) => status === 'running') ?? list.data?.[0]
    const record = useTournament(selected?.id)
    const show = (tournament?: Tournament | null) => (
      <Screen {...panel} tournaments={list.data ?? []} selectedTournament={tournament ?? undefined} />
    )
    return (
      <QueryState query={list}>
        {() => (selected ? <QueryState query={record}>{show}</QueryState> : show())}
      </QueryState>
    )
  }
