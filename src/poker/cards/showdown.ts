import { type Card, readCards, toCode } from './codes.ts'
import { bestFive, categoryOf, evaluate } from './evaluate.ts'
import { HAND_NAMES_EN, HAND_NAMES_RU } from './names.ts'

interface ShowdownEvaluation {
  handName: string
  handNameRu: string
  /** Which of the player's cards, and which of the board's, make his hand. */
  winningCardIndices: number[]
  communityCardIndices: number[]
  bestFiveCards: string[]
}

function subsets<T>(list: readonly T[], size: number): T[][] {
  if (!size) return [[]]
  return list.flatMap((first, index) =>
    subsets(list.slice(index + 1), size - 1).map((others) => [first, ...others]),
  )
}

/** In Omaha exactly two cards of one's own count, and three of the board. */
function bestOmahaFive(hole: readonly Card[], board: readonly Card[]): Card[] {
  const hands = subsets(hole, 2).flatMap((own) => subsets(board, 3).map((shared) => [...own, ...shared]))
  return hands.reduce((best, hand) => (evaluate(hand) > evaluate(best) ? hand : best))
}

/** What somebody shows, and which cards make it; null while too few of them can be seen. */
export function evaluateShowdown(
  holeCards: readonly string[],
  boardCards: readonly string[],
  isOmaha = false,
): ShowdownEvaluation | null {
  const [hole, board] = [readCards(holeCards), readCards(boardCards)]
  if (hole.length < 2 || board.length < 3) return null
  const five =
    isOmaha && hole.length === 4 && board.length === 5
      ? bestOmahaFive(hole, board)
      : bestFive([...hole, ...board])
  const category = categoryOf(evaluate(five))
  const placesIn = (cards: readonly Card[]) =>
    cards.flatMap((card, index) => (five.includes(card) ? [index] : []))
  return {
    handName: HAND_NAMES_EN[category] ?? '',
    handNameRu: HAND_NAMES_RU[category] ?? '',
    winningCardIndices: placesIn(hole),
    communityCardIndices: placesIn(board),
    bestFiveCards: five.map(toCode),
  }
}
