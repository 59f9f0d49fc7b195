import { useLocalStorage } from '@mantine/hooks'
import { useCallback, useEffect } from 'react'
import { isPlayed } from '../record/play-order.ts'
import type { Tournament } from '../record/queries.ts'

const SELECTED = 'selectedTournamentId'

export const findSelectedTournament = () => localStorage.getItem(SELECTED)

/** The tournament that this device runs, until another is chosen or somebody deletes or archives it. */
export function useSelectedTournament(tournaments: Tournament[] | undefined) {
  const [selectedId, setSelectedId, forgetSelection] = useLocalStorage({
    key: SELECTED,
    defaultValue: '',
    getInitialValueInEffect: false,
    sync: false,
    serialize: String,
    deserialize: String,
  })
  const selected = tournaments?.find(({ id }) => id === selectedId)

  const selectTournament = useCallback(
    (id: string | null) => (id ? setSelectedId(id) : forgetSelection()),
    [setSelectedId, forgetSelection],
  )

  // Without a choice it is the tournament that is being played.
  useEffect(() => {
    if (selected || !tournaments?.length) return
    const next = tournaments.find(isPlayed) ?? tournaments[0]
    if (next) selectTournament(next.id)
  }, [selected, tournaments, selectTournament])

  return { selected, selectTournament }
}
