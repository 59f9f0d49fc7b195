import { useIntersection, useMergedRef } from '@mantine/hooks'
import { useState } from 'react'
import { useIsPrinted } from '../theme/use-screen.ts'

/**
 * Whether somebody has scrolled to it or printed it, which stays so. `margin` widens the screen, or shrinks it below zero;
 * what ends the page may never get that far, and is seen once all of it is on the screen.
 */
export function useSeen<Seen extends HTMLElement>(margin: string) {
  const near = useIntersection<Seen>({ root: document, rootMargin: margin })
  const whole = useIntersection<Seen>({ threshold: 1 })
  const [isSeen, setIsSeen] = useState(false)
  const isPrinted = useIsPrinted()
  if (!isSeen && (isPrinted || near.entry?.isIntersecting || whole.entry?.isIntersecting)) setIsSeen(true)
  return { ref: useMergedRef(near.ref, whole.ref), isSeen }
}
