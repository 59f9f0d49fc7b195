import { useEffect, useState } from 'react'

export type TurnAct = 'fold' | 'check' | 'call' | 'raise' | 'allin'

/** How long the buttons wait for an answer. Pressing again is safe: the server does nothing twice in one turn. */
const ANSWER_MS = 3000

/** What was sent in this turn and isn't answered yet. Whoever is refused, or cut off, may press again at once. */
export function useSentAction(turn: number | null, isOver: boolean) {
  const [last, setLast] = useState<{ turn: number | null; act: TurnAct; isLate: boolean } | null>(null)
  const sent = last?.turn === turn ? last : null

  useEffect(() => {
    if (isOver) setLast(null)
  }, [isOver])

  useEffect(() => {
    if (!sent || sent.isLate) return
    const wait = setTimeout(setLast, ANSWER_MS, { ...sent, isLate: true })
    return () => clearTimeout(wait)
  }, [sent])

  return {
    sent: sent && !sent.isLate ? sent.act : undefined,
    isLate: sent?.isLate ?? false,
    markSent: (act: TurnAct) => setLast({ turn, act, isLate: false }),
  }
}
