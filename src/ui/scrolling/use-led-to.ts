import { useEffect, useRef } from 'react'
import { useNavigationType } from 'react-router'

/** What a person does to move by himself. */
export const OWN_MOVES = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const

/** For a part of a long page to which a link leads: it stays at the top while the parts above it grow. */
export function useLedTo<Part extends HTMLElement>(isMeant: boolean) {
  const ref = useRef<Part>(null)
  // Back leads to where the page was left.
  const isReturning = useNavigationType() === 'POP'
  // biome-ignore lint/correctness/useExhaustiveDependencies: the way here counts, not those from here
  useEffect(() => {
    const { current: part } = ref
    if (!isMeant || !part) return
    part.scrollIntoView()
    if (isReturning) return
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
