import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

const LONGEST_RIDE_MS = 800
/** Sooner after a move nobody has seen yet what now lies under his finger. */
const SETTLING_MS = 500

/**
 * A strip whose entries are each as wide as itself and snap into it: which is in view, and how to bring another.
 * Past the last comes the first, unless they have ends.
 */
export function useSlides(count: number, { first = 0, hasEnds = false } = {}) {
  const strip = useRef<HTMLUListElement>(null)
  /** Pressed again while the strip still moves, it goes on from where it is heading. */
  const ride = useRef({ to: first, until: 0 })
  const movedAt = useRef(-SETTLING_MS)
  const [inView, setInView] = useState(first)

  const widthOfOne = ({ children, clientWidth }: HTMLElement) => {
    const [one, next] = children as unknown as HTMLElement[]
    return one && next ? next.offsetLeft - one.offsetLeft : clientWidth
  }
  const show = (index: number, behavior?: ScrollBehavior) => {
    if (!strip.current) return
    const to = hasEnds ? Math.max(0, Math.min(index, count - 1)) : (index + count) % count
    ride.current = { to, until: performance.now() + LONGEST_RIDE_MS }
    strip.current.scrollTo({ left: to * widthOfOne(strip.current), behavior })
  }
  const start = useEffectEvent(() => {
    if (first) show(first, 'instant')
  })
  useLayoutEffect(() => start(), [])

  return {
    inView: Math.min(inView, count - 1),
    show,
    isStill: () => performance.now() - movedAt.current >= SETTLING_MS,
    turn: (by: number) => show((performance.now() < ride.current.until ? ride.current.to : inView) + by),
    strip: {
      ref: strip,
      onScroll: () => {
        movedAt.current = performance.now()
        if (strip.current) setInView(Math.round(strip.current.scrollLeft / widthOfOne(strip.current)))
      },
    },
  }
}
