import { type ReactNode, useState } from 'react'
import { ProtectedRoute } from '@/core/ProtectedRoute.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { DIRECTOR_PAGE } from '../clock/screens.ts'
import { useTournamentClock } from '../clock/use-tournament-clock.ts'
import { TournamentModal } from '../structures/TournamentModal.tsx'
import { ControlTab } from './ControlTab.tsx'
import { DirectorFrame } from './DirectorFrame.tsx'
import { OverviewTab } from './OverviewTab.tsx'
import { PlayersTab } from './PlayersTab.tsx'
import { type Tournament, useTournamentList } from './queries.ts'
import { TournamentsTab } from './TournamentsTab.tsx'
import type { DirectorTab } from './tabs.ts'
import { useSelectedTournament } from './use-selected-tournament.ts'

export default function TournamentVovivuduPage() {
  return (
    <ProtectedRoute requireAdmin>
      <DirectorPage />
    </ProtectedRoute>
  )
}

/** Runs the selected tournament: its clock, its players and its structure. */
function DirectorPage() {
  const list = useTournamentList()
  const { selected, select } = useSelectedTournament(list.data)
  const [activeTab, setActiveTab] = useState<DirectorTab>('overview')
  const [edited, setEdited] = useState<Tournament | null>(null)
  const [isEditing, setIsEditing] = useState(false)
  const clock = useTournamentClock({ tournament: selected, screen: DIRECTOR_PAGE })
  const toTournaments = () => setActiveTab('tournaments')

  const panels: Partial<Record<DirectorTab, (tournaments: Tournament[]) => ReactNode>> = {
    overview: () => <OverviewTab tournament={selected} clock={clock} onChooseTournament={toTournaments} />,
    tournaments: (tournaments) => (
      <TournamentsTab
        tournaments={tournaments}
        selectedId={selected?.id}
        onSelect={({ id }) => select(id)}
        onEdit={(tournament) => {
          setEdited(tournament ?? null)
          setIsEditing(true)
        }}
        onGone={(id) => id === selected?.id && select(null)}
        onStarted={(id) => id === selected?.id && clock?.dispatch({ type: 'drive' })}
      />
    ),
    control: () => (
      <ControlTab key={selected?.id} tournamentId={selected?.id} onChooseTournament={toTournaments} />
    ),
    players: () => <PlayersTab tournament={selected} onChooseTournament={toTournaments} />,
  }
  return (
    <DirectorFrame activeTab={activeTab} onTabChange={setActiveTab} selected={selected}>
      <QueryState query={list}>{(tournaments) => panels[activeTab]?.(tournaments)}</QueryState>
      <TournamentModal
        open={isEditing}
        onOpenChange={setIsEditing}
        tournament={edited}
        onTournamentUpdate={() => list.refetch()}
      />
    </DirectorFrame>
  )
}
