import { useEffect, useRef } from 'react'

/** For a strip that scrolls sideways: keeps its current entry in the middle. */
export function useCurrentInView<Strip extends HTMLElement>(current: string | undefined) {
  const strip = useRef<Strip>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the current entry is found in the page
  useEffect(() => {
    const { current: frame } = strip
    const entry = frame?.querySelector<HTMLElement>(
      '[aria-selected="true"], [aria-pressed="true"], [aria-current]',
    )
    if (!frame || !entry) return
    const centre = () => {
      const left = entry.offsetLeft - (frame.clientWidth - entry.clientWidth) / 2
      const wantsLessMotion = matchMedia('(prefers-reduced-motion: reduce)').matches
      frame.scrollTo({ left, behavior: wantsLessMotion ? 'instant' : 'smooth' })
    }
    // A count that comes later beside a name moves all that follows.
    const growth = new ResizeObserver(centre)
    for (const part of frame.children) growth.observe(part)
    return () => growth.disconnect()
  }, [current])
  return strip
}
