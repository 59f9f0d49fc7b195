import { type Card, rankOf, suitOf } from './codes.ts'

// A set of ranks is a number of 13 bits, the ace the highest: of two sets of the same size the larger number wins.

const SET_BITS = 13
const CATEGORY = 2 ** (2 * SET_BITS)

function sizeOf(set: number): number {
  let size = 0
  for (let rest = set; rest; rest &= rest - 1) size++
  return size
}

const highest = (set: number) => (set ? 2 ** (31 - Math.clz32(set)) : 0)

/** The `count` highest ranks of a set. */
function top(set: number, count: number): number {
  let best = set
  for (let extra = sizeOf(set) - count; extra > 0; extra--) best &= best - 1
  return best
}

const WHEEL = 0b1000000001111
const ACE_HIGH = 12

/** The rank at the top of the best straight, 0 for none. */
function straightTop(set: number): number {
  const runs = set & (set << 1) & (set << 2) & (set << 3) & (set << 4)
  if (runs) return 31 - Math.clz32(runs)
  return (set & WHEEL) === WHEEL ? 3 : 0
}

const worth = (category: number, first: number, rest: number) =>
  category * CATEGORY + first * 2 ** SET_BITS + rest

/** What five to nine cards are worth: of two hands the one with the larger number wins, equal ones share. */
export function evaluate(cards: readonly Card[]): number {
  const suits: [number, number, number, number] = [0, 0, 0, 0]
  for (const card of cards) suits[suitOf(card) as 0 | 1 | 2 | 3] |= 1 << rankOf(card)
  for (const suit of suits) {
    if (sizeOf(suit) < 5) continue
    const straight = straightTop(suit)
    if (straight) return straight === ACE_HIGH ? worth(10, 0, 0) : worth(9, 0, straight)
    const flush = worth(6, 0, top(suit, 5))
    // Neither four of a kind nor a full house fits beside five of a suit in seven cards.
    return cards.length > 7 ? Math.max(flush, ofRanks(suits)) : flush
  }
  return ofRanks(suits)
}

/** The same for cards whose suits don't matter. */
function ofRanks([a, b, c, d]: readonly [number, number, number, number]): number {
  const any = a | b | c | d
  const four = a & b & c & d
  if (four) return worth(8, four, highest(any & ~four))
  const threes = (a & b & (c | d)) | (c & d & (a | b))
  const pairs = (a & b) | (c & d) | ((a | b) & (c | d))
  const three = highest(threes)
  if (three) {
    const pair = highest(pairs & ~three)
    if (pair) return worth(7, three, pair)
  }
  const straight = straightTop(any)
  if (straight) return worth(5, 0, straight)
  if (three) return worth(4, three, top(any & ~three, 2))
  const best = top(pairs, 2)
  if (sizeOf(best) === 2) return worth(3, best, highest(any & ~best))
  if (best) return worth(2, best, top(any & ~best, 3))
  return worth(1, 0, top(any, 5))
}

/** From 1 (high card) to 10 (royal flush). */
export const categoryOf = (value: number) => Math.floor(value / CATEGORY)

/** The five cards that make the hand, in the order in which they were given. */
export function bestFive(cards: readonly Card[]): Card[] {
  const value = evaluate(cards)
  const leave = (left: readonly Card[]): Card[] | undefined => {
    if (evaluate(left) !== value) return undefined
    if (left.length <= 5) return [...left]
    for (const card of left) {
      const found = leave(left.filter((one) => one !== card))
      if (found) return found
    }
    return undefined
  }
  return leave(cards) ?? []
}
