/*
 * Keeps a box's inner size in state: measured before the first paint, then again whenever a
 * ResizeObserver reports a change. Until then, or without an element, it is 0 by 0.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'
import type { Size } from './spots.ts'

/** How large a box is, also after a phone was turned. */
export function useSize(box: RefObject<HTMLElement | null>): Size {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 })
  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element
      // Handing back the last object lets React skip the render when nothing has changed.
      setSize((last) => (last.width === width && last.height === height ? last : { width, height }))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [box])
  return size
}
