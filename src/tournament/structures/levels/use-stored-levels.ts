import { useQueryClient } from '@tanstack/react-query'
import { useMemo, useReducer, useRef, useState } from 'react'
import { ownSaves } from '@/core/writing/own-saves.ts'
import { takeTurn } from '@/core/writing/turns.ts'
import { replaceLevels } from '../actions.ts'
import { type BlindLevel, blindLevelsKey } from '../queries.ts'
import { editedLevels, readLevels, type StructureLevel, sameLevels, sinceBefore } from './levels.ts'

let count = 0

/** New rows get a key that no other has had, on a page before this one neither. */
export function withKeys(levels: readonly StructureLevel[]): StructureLevel[] {
  count = Math.max(count, ...levels.map(({ key = 0 }) => key))
  return levels.map((row) => (row.key ? row : { ...row, key: ++count }))
}

/** Others have saved: a row that stands as it was before is the same one. */
const keepKeys = (rows: StructureLevel[], before: readonly StructureLevel[]) =>
  rows.map((row, at) => ({
    ...row,
    key: sameLevels([row], before.slice(at, at + 1)) ? before[at]?.key : undefined,
  }))

/**
 * A tournament's stored structure, to be changed. Each change shows at once, and the next one builds on it. Rows keep their keys
 * until somebody else changes them, so that a press finds the row that it means wherever that stands by now.
 */
export function useStoredLevels(tournamentId: string, rows: BlindLevel[]) {
  const queries = useQueryClient()
  const [own] = useState(ownSaves<StructureLevel[]>)
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const last = useRef<StructureLevel[]>([])
  const stored = useMemo(() => {
    let known: StructureLevel[] | undefined = last.current
    while (known && !sameLevels(known, rows)) known = own.nextOf(known)
    const before = last.current
    // A page that is loaded anew finds them under the same keys.
    last.current = known ?? withKeys(before.length ? keepKeys(readLevels(rows), before) : editedLevels(rows))
    return last.current
  }, [rows, own])
  return {
    stored,
    /** As it will be when all that was pressed here is stored. */
    levels: own.latestOf(stored),
    latestOf: own.latestOf,
    /** Refused where somebody else has saved since these were `seen`. */
    async change(apply: (levels: StructureLevel[]) => StructureLevel[], seen = stored) {
      const before = own.latestOf(seen)
      const after = withKeys(apply(before))
      own.note(before, after)
      redraw()
      const turn = takeTurn(`levels ${tournamentId}`)
      try {
        await turn.begun
        await replaceLevels(tournamentId, sinceBefore(after, before), before)
      } catch (error) {
        own.forget(before)
        redraw()
        throw error
      } finally {
        turn.end()
        await queries.invalidateQueries({ queryKey: blindLevelsKey(tournamentId) })
      }
    },
  }
}

export type StoredLevels = ReturnType<typeof useStoredLevels>
