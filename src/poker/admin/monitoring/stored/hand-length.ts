import { sum } from '@/core/sum.ts'

interface EndedHand {
  started_at: string
  completed_at: string | null
}

const secondsOf = ({ started_at, completed_at }: EndedHand) =>
  completed_at ? (Date.parse(completed_at) - Date.parse(started_at)) / 1000 : 0

export const formatLength = (hand: EndedHand) => `${Math.round(secondsOf(hand))}s`

/** In whole seconds; 0 with fewer than two hands, which are no average. */
export const averageLength = (hands: readonly EndedHand[]) =>
  hands.length < 2 ? 0 : Math.round(sum(hands.map(secondsOf)) / hands.length)
