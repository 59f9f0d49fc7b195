import { useCallback, useRef, useSyncExternalStore } from 'react'
import type { Entry } from '../queries.ts'

/** How many players one has in hand at a time, unless the last deed was about more. */
const IN_HAND = 3

let inHand: readonly string[] = []
const listeners = new Set<() => void>()

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** To be told of every deed, wherever it was pressed: in a row, in a sheet, or on the message that takes it back. */
export function noteChangedHere(entries: readonly Entry[]) {
  inHand = [...entries.map(({ id }) => id), ...inHand].slice(0, Math.max(IN_HAND, entries.length))
  for (const listener of listeners) listener()
}

/**
 * What is done to a player is decided on the entry that the screen shows, so that another director's change isn't passed over.
 * But long lists follow a moment after what has changed, on a slow device for seconds, and whoever has changed something
 * himself counts on it: of those players it is the latest.
 */
export const findMeant = (entries: readonly Entry[], shown: Entry) =>
  inHand.includes(shown.id) ? entries.find(({ id }) => id === shown.id) : shown

/** What decides which buttons stand beside an entry. */
const OFFERED_BY = ['status', 'pending_reentry', 'pending_addon'] as const

/** Nobody has read yet what somebody else has changed so long ago. */
const READING_MS = 1000

/**
 * Gives an entry as the director has read it. Two are asked for the same add-on: whoever presses a moment after his colleague means
 * one, and not a second.
 */
export function useRead(entries: readonly Entry[]) {
  const last = useRef(entries)
  const earlier = useRef<{ entries: readonly Entry[]; until: number }[]>([])
  if (entries !== last.current) {
    const now = performance.now()
    earlier.current = earlier.current.filter(({ until }) => until > now)
    earlier.current.push({ entries: last.current, until: now + READING_MS })
    last.current = entries
  }
  return useCallback((shown: Entry) => {
    const read = earlier.current.find(({ until }) => until > performance.now())
    const entry = read?.entries.find(({ id }) => id === shown.id)
    // Who answers a request, or lets somebody back in, has seen that he asks or is out.
    return entry && OFFERED_BY.every((column) => entry[column] === shown[column]) ? entry : shown
  }, [])
}

/** For a listed entry the one to show, and whether it has left. */
export function useMeant(entries: readonly Entry[]) {
  useSyncExternalStore(subscribe, () => inHand)
  return (listed: Entry): [entry: Entry, hasLeft: boolean] => {
    const now = findMeant(entries, listed)
    return now?.status === listed.status ? [now, false] : [listed, true]
  }
}
