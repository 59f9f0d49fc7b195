import { type RefObject, useLayoutEffect, useState } from 'react'

/** Whether a box is higher than wide, also after a phone was turned. */
export function useUpright(box: RefObject<HTMLElement | null>): boolean {
  const [isUpright, setUpright] = useState(false)
  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    const measure = () => setUpright(element.clientHeight >= element.clientWidth)
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [box])
  return isUpright
}
