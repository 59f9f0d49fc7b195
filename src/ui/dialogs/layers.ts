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

/** How many things lie over the page because its address says so: each closes with its entry of the history. */
let inAddress = 0

/** Back closes it instead of leaving the page. */
export function useLayer(isOpen: boolean, onClose: () => void) {
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (!isOpen) return
    if (inAddress < (history.state?.usr?.depth ?? 0)) {
      inAddress++
      return () => {
        inAddress--
      }
    }
    const layer = { close: () => close() }
    show([...layers, layer])
    return () => show(layers.filter((one) => one !== layer))
  }, [isOpen])
}
