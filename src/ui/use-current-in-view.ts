import { useEffect, useRef } from 'react'

/** For a strip that scrolls sideways: keeps its current entry in the middle. */
export function useCurrentInView<Strip extends HTMLElement>(current: string | undefined) {
  const strip = useRef<Strip>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the current entry is found in the page
  useEffect(() => {
    const entry = strip.current?.querySelector<HTMLElement>('[aria-selected="true"], [aria-current]')
    if (!strip.current || !entry) return
    const left = entry.offsetLeft - (strip.current.clientWidth - entry.clientWidth) / 2
    const wantsLessMotion = matchMedia('(prefers-reduced-motion: reduce)').matches
    strip.current.scrollTo({ left, behavior: wantsLessMotion ? 'instant' : 'smooth' })
  }, [current])
  return strip
}
