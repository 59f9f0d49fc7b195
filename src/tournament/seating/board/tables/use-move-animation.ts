import { type RefObject, useLayoutEffect, useRef } from 'react'

interface Spot {
  table: string
  seat: string
  left: number
  top: number
}

const MOVE = { duration: 700, easing: 'cubic-bezier(0.3, 0, 0.2, 1)' }

/** In a larger field nobody could follow them with his eyes, and measuring takes too long. */
const MOST_CARDS = 200

const asksForLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/**
 * Players who have changed their seat are seen on their way there, from wherever the view showed them
 * before. They are found by `data-player` in the view, which has to be positioned; `seating` is what they
 * move with, `drawn` how much of it there is already.
 */
export function useMoveAnimation(view: RefObject<HTMLElement | null>, seating: unknown, drawn?: number) {
  const before = useRef<Map<string, Spot>>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another seating moves them
  useLayoutEffect(() => {
    const cards = view.current?.querySelectorAll<HTMLElement>('[data-player]') ?? []
    if (cards.length > MOST_CARDS) return
    const now = new Map<string, Spot>()
    const moved: { card: HTMLElement; left: number; top: number }[] = []
    for (const card of cards) {
      const { player = '', table = '', seat = '' } = card.dataset
      // Within the view, and not by the move that is still being shown.
      const spot = { table, seat, left: card.offsetLeft, top: card.offsetTop }
      const last = before.current?.get(player)
      if (last && (last.seat !== seat || last.table !== table))
        moved.push({ card, left: last.left - spot.left, top: last.top - spot.top })
      now.set(player, spot)
    }
    // Only when all are measured: each move that has begun makes the next measure slow.
    const fades = asksForLessMotion()
    for (const { card, left, top } of moved) {
      const move = [
        { transform: `translate(${left}px, ${top}px)`, zIndex: 5 },
        { transform: 'none', zIndex: 5 },
      ]
      card.animate(fades ? [{ opacity: 0 }, { opacity: 1 }] : move, MOVE)
    }
    before.current = now
  }, [view, seating, drawn])
}
