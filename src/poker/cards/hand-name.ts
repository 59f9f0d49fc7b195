import { type Card, rankOf, readCards } from './codes.ts'
import { categoryOf, evaluate } from './evaluate.ts'
import { HAND_NAMES_RU } from './names.ts'

const THREE_OF_A_KIND = 4

const countOf = (cards: readonly Card[], rank: number) => cards.filter((card) => rankOf(card) === rank).length

/** What somebody holds with the board so far. Cards that this device may not see count for nothing. */
export function handNameEvaluator(holeCards: readonly string[], boardCards: readonly string[]): string {
  const hole = readCards(holeCards)
  const cards = [...hole, ...readCards(boardCards)]
  if (cards.length < 5) {
    const hasPair = cards.some((card) => countOf(cards, rankOf(card)) > 1)
    return hasPair ? 'Пара' : 'Старшая карта'
  }
  const category = categoryOf(evaluate(cards))
  if (category !== THREE_OF_A_KIND) return HAND_NAMES_RU[category] ?? ''
  return hole.some((card) => countOf(hole, rankOf(card)) > 1) ? 'Сет' : 'Трипс'
}

/** Nothing before the flop. */
export const safeHandName = (holeCards: readonly string[], boardCards: readonly string[]) =>
  holeCards.length >= 2 && boardCards.length >= 3 ? handNameEvaluator(holeCards, boardCards) : undefined
