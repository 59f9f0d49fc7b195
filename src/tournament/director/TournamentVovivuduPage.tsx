import { type ReactNode, useState } from 'react'
import { ProtectedRoute } from '@/core/ProtectedRoute.tsx'
import { QueryState } from '@/ui/QueryState.tsx'
import { LateChanges } from '../clock/LateChanges.tsx'
import { DIRECTOR_PAGE } from '../clock/screens.ts'
import { forgetMirror } from '../clock/tournament-clock.ts'
import { useTournamentClock } from '../clock/use-tournament-clock.ts'
import { useClockVoice } from '../clock/voice/use-clock-voice.ts'
import { VoicePanel } from '../clock/voice/VoicePanel.tsx'
import { TournamentModal } from '../structures/TournamentModal.tsx'
import { ControlTab } from './ControlTab.tsx'
import { DirectorFrame } from './DirectorFrame.tsx'
import { OverviewTab } from './OverviewTab.tsx'
import { PlayersTab } from './PlayersTab.tsx'
import { type Tournament, useTournamentList } from './queries.ts'
import { TournamentsTab } from './TournamentsTab.tsx'
import type { DirectorTab } from './tabs.ts'
import { useSelectedTournament } from './use-selected-tournament.ts'
import { handleVoiceAction } from './voice-actions.ts'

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
  const { selected, selectTournament } = useSelectedTournament(list.data)
  const [{ activeTab, part }, setPlace] = useState<{ activeTab: DirectorTab; part?: string }>({
    activeTab: 'overview',
  })
  const openTab = (activeTab: DirectorTab, part?: string) => {
    setPlace({ activeTab, part })
    window.scrollTo(0, 0)
  }
  const [edited, setEdited] = useState<Tournament | null>(null)
  const [isEditing, setIsEditing] = useState(false)
  const clock = useTournamentClock({ tournament: selected, screen: DIRECTOR_PAGE, ...useClockVoice() })
  const toTournaments = () => openTab('tournaments')

  const panels: Record<DirectorTab, (tournaments: Tournament[]) => ReactNode> = {
    overview: () => <OverviewTab tournament={selected} clock={clock} onChooseTournament={toTournaments} />,
    tournaments: (tournaments) => (
      <TournamentsTab
        tournaments={tournaments}
        selectedId={selected?.id}
        onSelect={({ id }) => selectTournament(id)}
        onEdit={(tournament) => {
          setEdited(tournament ?? null)
          setIsEditing(true)
        }}
        onGone={(id) => {
          if (id === selected?.id) selectTournament(null)
          forgetMirror(id, DIRECTOR_PAGE)
        }}
        onStarted={(id) => id === selected?.id && clock?.dispatch({ type: 'started' })}
      />
    ),
    control: () => (
      <ControlTab key={selected?.id} tournamentId={selected?.id} onChooseTournament={toTournaments} />
    ),
    players: () => <PlayersTab tournament={selected} opensAt={part} onChooseTournament={toTournaments} />,
    voice: () => (
      <VoicePanel
        selectedTournament={selected}
        onVoiceAction={(action, details) => handleVoiceAction({ clock, openTab }, action, details)}
      />
    ),
  }
  return (
    <DirectorFrame activeTab={activeTab} onTabChange={openTab} selected={selected}>
      <QueryState query={list}>{(tournaments) => panels[activeTab](tournaments)}</QueryState>
      {clock && <LateChanges clock={clock} />}
      <TournamentModal
        open={isEditing}
        onOpenChange={setIsEditing}
        tournament={edited}
        onTournamentUpdate={() => list.refetch()}
      />
    </DirectorFrame>
  )
}
