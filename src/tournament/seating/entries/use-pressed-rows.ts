import { useCallback, useState } from 'react'
import type { Entry } from '../queries.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import type { ActOnEntry } from './RowButtons.tsx'

/** How many rows one has in hand at a time. */
const PRESSED = 3

/**
 * A long list follows a moment after what has changed, but a press shows at once, and the next one counts on it: what is done to a
 * row is decided on the entry that it shows. Gives what a press does, and for a listed entry the one to show and whether it has left.
 */
export function usePressedRows({ entries, act }: Pick<EntryPanel, 'entries' | 'act'>) {
  const [pressed, setPressed] = useState<readonly string[]>([])
  const press = useCallback<ActOnEntry>(
    (entry, action) => {
      setPressed((before) => [entry.id, ...before].slice(0, PRESSED))
      act(entry, action)
    },
    [act],
  )
  function findLatest(listed: Entry): [entry: Entry, hasLeft: boolean] {
    const now = pressed.includes(listed.id) ? entries.find(({ id }) => id === listed.id) : listed
    return now?.status === listed.status ? [now, false] : [listed, true]
  }
  return [press, findLatest] as const
}
