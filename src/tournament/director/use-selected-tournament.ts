import { useLocalStorage } from '@mantine/hooks'
import { useCallback, useEffect } from 'react'
import type { Tournament } from '../record/queries.ts'
import { isLive } from '../record/statuses.ts'

/** The tournament that this device runs, until another is chosen or somebody deletes or archives it. */
export function useSelectedTournament(tournaments: Tournament[] | undefined) {
  const [selectedId, setSelectedId, forgetSelection] = useLocalStorage({
    key: 'selectedTournamentId',
    defaultValue: '',
    getInitialValueInEffect: false,
    sync: false,
    serialize: String,
    deserialize: String,
  })
  const selected = tournaments?.find(({ id, is_archived }) => id === selectedId && !is_archived)

  const selectTournament = useCallback(
    (id: string | null) => (id ? setSelectedId(id) : forgetSelection()),
    [setSelectedId, forgetSelection],
  )

  // Without a choice the one being played is what a director comes for.
  useEffect(() => {
    if (selected || !tournaments?.length) return
    const active = tournaments.filter((tournament) => !tournament.is_archived)
    const next = active.find(({ status }) => isLive(status)) ?? active[0]
    if (next) selectTournament(next.id)
  }, [selected, tournaments, selectTournament])

  return { selected, selectTournament }
}
