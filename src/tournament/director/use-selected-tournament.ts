import { useCallback, useEffect, useRef, useState } from 'react'
import { findChoice, forgetChoice, keepChoice } from '@/core/device/window-choice.ts'
import { withdrawQuestion } from '@/ui/dialogs/confirm.tsx'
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

  const shownId = useRef<string>(undefined)

  useEffect(() => {
    if (!openId) return
    shownId.current = openId
    keepChoice(SELECTED, openId)
  }, [openId])

  // Without a choice it is the tournament that is being played.
  useEffect(() => {
    if (selected || !tournaments?.length) return
    // Another director has removed it. Whatever took its place would get the next press, and what is being asked.
    if (selectedId && selectedId === shownId.current) {
      withdrawQuestion()
      return
    }
    const next = tournaments.find(isPlayed) ?? tournaments[0]
    if (next) selectTournament(next.id)
  }, [selected, selectedId, tournaments, selectTournament])

  return { selected, selectTournament }
}
