import { useSyncExternalStore } from 'react'

/** Something that lies over a page. */
export interface Layer {
  close: () => void
  /** The address says that it is open, so it closes with an entry of the history that is its own. */
  isInAddress: boolean
  closesOnEscape: boolean
  openedAt: number
}

/** The uppermost last. */
let layers: readonly Layer[] = []
/** Those that Back closes next though it has no entry for them: of what has one they lie on top. */
let withoutEntry: readonly Layer[] = []
const listeners = new Set<() => void>()

export const getLayers = () => layers
export const getLayersWithoutEntry = () => withoutEntry

export function setLayers(next: readonly Layer[]) {
  layers = next
  withoutEntry = next.slice(next.findLastIndex(({ isInAddress }) => isInAddress) + 1)
  for (const redraw of listeners) redraw()
}

export const useLayersWithoutEntry = () =>
  useSyncExternalStore((listener) => {
    listeners.add(listener)
    return () => listeners.delete(listener)
  }, getLayersWithoutEntry)
