import { useDidUpdate } from '@mantine/hooks'
import { useRef } from 'react'
import { withdrawQuestion } from '@/ui/dialogs/confirm.tsx'

/**
 * For the part that tells who has won: when the tournament ends it comes into view, since whoever ends it may stand
 * elsewhere on the page.
 */
export function useEndInView(isOver: boolean) {
  const ref = useRef<HTMLDivElement>(null)
  useDidUpdate(() => {
    if (!isOver) return
    // Somebody else has ended it while this director is still asked.
    withdrawQuestion()
    const part = ref.current
    if (!part) return
    const { top } = part.getBoundingClientRect()
    const isUnderHeader = top < Number.parseFloat(getComputedStyle(part).scrollMarginTop)
    if (isUnderHeader || top > innerHeight / 2) part.scrollIntoView()
  }, [isOver])
  return { ref, style: { scrollMarginTop: 'var(--page-top)' } }
}
