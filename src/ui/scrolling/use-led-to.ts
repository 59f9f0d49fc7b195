import { useEffect, useRef } from 'react'
import { useNavigationType } from 'react-router'

/** What a person does to move by himself. */
export const OWN_MOVES = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const

/** Whether a push or a link from outside has opened the page that is shown. */
let isOpenedFromOutside = performance
  .getEntriesByType('navigation')
  .some((loading) => (loading as PerformanceNavigationTiming).type === 'navigate')
// Before the router hears of it.
window.addEventListener('popstate', () => (isOpenedFromOutside = false), true)

/** For a part of a long page to which a link leads: it stays at the top while the parts above it grow. */
export function useLedTo<Part extends HTMLElement>(isMeant: boolean) {
  const ref = useRef<Part>(null)
  // Back leads to where the page was left.
  const isReturning = useNavigationType() === 'POP' && !isOpenedFromOutside
  // biome-ignore lint/correctness/useExhaustiveDependencies: the way here counts, not those from here
  useEffect(() => {
    const { current: part } = ref
    if (!isMeant || !part || isReturning) return
    part.scrollIntoView()
    const growth = new ResizeObserver(() => part.scrollIntoView())
    growth.observe(document.body)
    const stop = () => {
      growth.disconnect()
      for (const move of OWN_MOVES) window.removeEventListener(move, stop, true)
    }
    for (const move of OWN_MOVES) window.addEventListener(move, stop, { capture: true, passive: true })
    return stop
  }, [isMeant])
  return ref
}
