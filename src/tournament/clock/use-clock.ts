import { useSyncExternalStore } from 'react'

export interface Watched<State> {
  getState(): State
  watch(watcher: () => void): () => void
}

/** One part of a ticking clock: a plain value, or an object that stays the same while nothing in it changes. */
export const useClock = <State, T>(clock: Watched<State>, select: (state: State) => T): T =>
  useSyncExternalStore(clock.watch, () => select(clock.getState()))

/** Functions that are called at every change. */
export function createWatchers() {
  const watchers = new Set<() => void>()
  return {
    tell() {
      for (const watcher of watchers) watcher()
    },
    /** Call the result to stop. */
    watch(watcher: () => void) {
      watchers.add(watcher)
      return () => {
        watchers.delete(watcher)
      }
    },
  }
}
