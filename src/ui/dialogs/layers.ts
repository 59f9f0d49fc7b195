import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'

/** Something that lies over a page. */
interface Layer {
  close: () => void
}

/** The uppermost last. */
let layers: readonly Layer[] = []
const listeners = new Set<() => void>()

const show = (next: readonly Layer[]) => {
  layers = next
  for (const redraw of listeners) redraw()
}

export const useLayers = () =>
  useSyncExternalStore(
    (listener) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    () => layers,
  )

/** Entries of the history that were made for something open, which closes with them. */
const ownEntries = new Set<string>()

/** Back closes it instead of leaving the page. */
export function useLayer(isOpen: boolean, onClose: () => void) {
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (!isOpen) return
    const { key, usr } = history.state ?? {}
    if (usr?.opened && !ownEntries.has(key)) {
      ownEntries.add(key)
      return () => {
        ownEntries.delete(key)
      }
    }
    const layer = { close: () => close() }
    show([...layers, layer])
    return () => show(layers.filter((one) => one !== layer))
  }, [isOpen])
}
