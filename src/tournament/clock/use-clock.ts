import { useSyncExternalStore } from 'react'

export interface Watched<State> {
  getState(): State
  watch(watcher: () => void): () => void
}

/** One part of a ticking clock. It has to be a plain value or a part that stays the same while nothing in it changes. */
export const useClock = <State, T>(clock: Watched<State>, select: (state: State) => T): T =>
  useSyncExternalStore(clock.watch, () => select(clock.getState()))
