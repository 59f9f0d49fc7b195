import { useCallback, useEffect, useState } from 'react'
import type { Tournament } from './queries.ts'

const STORED_SELECTION = 'selectedTournamentId'

/** The tournament that this device runs, until another is chosen or somebody deletes or archives it. */
export function useSelectedTournament(tournaments: Tournament[] | undefined) {
  const [selectedId, setSelectedId] = useState(() => localStorage.getItem(STORED_SELECTION))
  const selected = tournaments?.find(({ id, is_archived }) => id === selectedId && !is_archived)

  const selectTournament = useCallback((id: string | null) => {
    setSelectedId(id)
    if (id) localStorage.setItem(STORED_SELECTION, id)
    else localStorage.removeItem(STORED_SELECTION)
  }, [])

  // Without a choice the running one is what a director comes for.
  useEffect(() => {
    if (selected || !tournaments?.length) return
    const active = tournaments.filter((tournament) => !tournament.is_archived)
    const next = active.find((tournament) => tournament.status === 'running') ?? active[0]
    if (next) selectTournament(next.id)
  }, [selected, tournaments, selectTournament])

  return { selected, selectTournament }
}
