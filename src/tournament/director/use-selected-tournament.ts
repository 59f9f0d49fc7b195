import { useCallback, useEffect, useState } from 'react'
import { findChoice, forgetChoice, keepChoice } from '@/core/device/window-choice.ts'
import { isPlayed } from '../record/play-order.ts'
import type { Tournament } from '../record/queries.ts'

const SELECTED = 'selectedTournamentId'

export const findSelectedTournament = () => findChoice(SELECTED)

/** The tournament that this window runs, until another is chosen or somebody deletes or archives it. */
export function useSelectedTournament(tournaments: Tournament[] | undefined) {
  const [selectedId, setSelectedId] = useState(findSelectedTournament)
  const selected = tournaments?.find(({ id }) => id === selectedId)
  const openId = selected?.id

  const selectTournament = useCallback((id: string | null) => {
    setSelectedId(id)
    if (!id) forgetChoice(SELECTED)
  }, [])

  useEffect(() => {
    if (openId) keepChoice(SELECTED, openId)
  }, [openId])

  // Without a choice it is the tournament that is being played.
  useEffect(() => {
    if (selected || !tournaments?.length) return
    const next = tournaments.find(isPlayed) ?? tournaments[0]
    if (next) selectTournament(next.id)
  }, [selected, tournaments, selectTournament])

  return { selected, selectTournament }
}
