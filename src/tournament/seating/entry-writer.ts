import type { QueryClient } from '@tanstack/react-query'
import { perform, type Texts } from '@/core/use-action.ts'
import { type Expectation, foresee } from './foresight.ts'
import { type Registration, registrationsKey } from './queries.ts'

/** A finger that taps twice means it once. */
const SAME_TAP_MS = 500

interface Write<T> extends Texts<T> {
  /** Names the deed: different ones run side by side, the same one only once. */
  deed: string
  /** The entries as they will be; shown at once. */
  expected?: Expectation
  send: () => Promise<T>
}

export type EntryWriter = <T>(write: Write<T>) => Promise<T | undefined>

/**
 * Writes to a tournament's entries. The lists show a change while it is on its way, and what is stored
 * when it is refused. Never throws: undefined after a failure, or for a second tap.
 */
export function createEntryWriter(queries: QueryClient, tournamentId: () => string): EntryWriter {
  const underway = new Set<string>()

  async function store<T>({ expected, send }: Write<T>): Promise<T> {
    const id = tournamentId()
    const queryKey = registrationsKey(id)
    const before = queries.getQueryData<Registration[]>(queryKey)
    const change = before && expected && foresee(id, before, expected)
    if (change) queries.setQueryData(queryKey, change.shown)
    let isStored = false
    try {
      const result = await send()
      isStored = true
      return result
    } finally {
      if (change) queries.setQueryData(queryKey, change.settle(isStored))
      queries.invalidateQueries({ queryKey })
    }
  }

  return async (write) => {
    if (underway.has(write.deed)) return undefined
    underway.add(write.deed)
    const tapEnds = new Promise((resolve) => setTimeout(resolve, SAME_TAP_MS))
    const result = await perform(() => store(write), write)
    tapEnds.then(() => underway.delete(write.deed))
    return result
  }
}
