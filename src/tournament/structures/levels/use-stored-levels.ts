import { useQueryClient } from '@tanstack/react-query'
import { useMemo, useRef, useState } from 'react'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { takeTurn } from '@/core/writing/turns.ts'
import { replaceLevels } from '../actions.ts'
import { type BlindLevel, blindLevelsKey } from '../queries.ts'
import { readLevels, type StructureLevel, sameLevels, sinceBefore } from './levels.ts'

let count = 0

/** New rows get a key that no other has had. */
export const withKeys = (levels: readonly StructureLevel[]): StructureLevel[] =>
  levels.map((row) => (row.key ? row : { ...row, key: ++count }))

/**
 * A tournament's stored structure, to be changed. Its rows keep their keys as long as nobody else saves, so that a press finds the
 * row that it means though an earlier one is still on its way.
 */
export function useStoredLevels(tournamentId: string, rows: BlindLevel[]) {
  const queries = useQueryClient()
  const [{ latestOf, note, forget }] = useState(ownSaves<StructureLevel[]>)
  const last = useRef<StructureLevel[]>([])
  const stored = useMemo(() => {
    const own = [last.current, latestOf(last.current)].find((levels) => sameLevels(levels, rows))
    last.current = own ?? withKeys(readLevels(rows))
    return last.current
  }, [rows, latestOf])
  return {
    stored,
    latestOf,
    /** Refused where somebody else has saved since these were `seen`. */
    async change(apply: (levels: StructureLevel[]) => StructureLevel[], seen = stored) {
      const turn = takeTurn(`levels ${tournamentId}`)
      try {
        await turn.begun
        const before = latestOf(seen)
        const after = withKeys(apply(before))
        // Others may tell of it before it is answered.
        note(before, after)
        await replaceLevels(tournamentId, sinceBefore(after, before), before).catch((error) => {
          forget(before)
          throw error
        })
      } finally {
        turn.end()
        await queries.invalidateQueries({ queryKey: blindLevelsKey(tournamentId) })
      }
    },
  }
}

export type StoredLevels = ReturnType<typeof useStoredLevels>
