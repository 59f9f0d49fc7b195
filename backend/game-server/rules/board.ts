import type { Card } from '../../../src/poker/cards/codes.ts'

export type Phase = 'preflop' | 'flop' | 'turn' | 'river'

/** The cards that lie open, and those that are still to come. */
export interface Board {
  phase: Phase
  board: readonly Card[]
  /** Only in a hand that is played for on two boards, half of each pot on either. */
  secondBoard: readonly Card[] | null
  /** What is still to come, in its order. */
  deck: readonly Card[]
}

const NEXT: Record<Phase, Phase> = { preflop: 'flop', flop: 'turn', turn: 'river', river: 'river' }
const BOARD_SIZE = 5

export const isComplete = ({ board }: Board) => board.length === BOARD_SIZE

/** Burns one card and opens the next street, on the second board as well where there is one. */
export function openStreet<Dealt extends Board>(dealt: Dealt): Dealt {
  const { board, secondBoard, deck } = dealt
  const size = board.length ? 1 : 3
  const end = 1 + size
  const next = { ...dealt }
  next.phase = NEXT[dealt.phase]
  next.board = board.concat(deck.slice(1, end))
  if (secondBoard) next.secondBoard = secondBoard.concat(deck.slice(end, end + size))
  next.deck = deck.slice(secondBoard ? end + size : end)
  return next
}

/** Opens what is missing; the second time with the cards that follow. */
export function openAll<Dealt extends Board>(dealt: Dealt, times: 1 | 2): Dealt {
  let first = dealt
  while (!isComplete(first)) first = openStreet(first)
  if (times === 1) return first
  const { board, deck } = openAll({ ...dealt, deck: first.deck }, 1)
  return { ...first, secondBoard: board, deck }
}
