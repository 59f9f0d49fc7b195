import { type Card, rankOf } from './codes.ts'
import { DECK_SUITS, type DeckCard } from './deck.ts'
import { bestFive, categoryOf, evaluate } from './evaluate.ts'
import {
  HAND_NAMES_EN,
  HAND_NAMES_RU,
  RANK_CHARS,
  RANK_NAMES_EN,
  SUIT_NAMES_EN,
  SUIT_NAMES_RU,
  SUIT_SYMBOLS,
} from './names.ts'

export interface HandEvaluation {
  /** Of two hands the one with the larger value wins, equal ones share. */
  value: number
  /** From 1 (high card) to 10 (royal flush). */
  rank: number
  name: string
  nameEn: string
  description: string
  descriptionEn: string
}

const toCard = ({ rank, suit }: DeckCard): Card => (rank - 2) * 4 + DECK_SUITS.indexOf(suit)

/** What a hand is called after: the ranks that it has most of, the higher ones first. */
function leadingRanks(cards: readonly Card[]): number[] {
  const counts = new Map<number, number>()
  for (const card of cards) counts.set(rankOf(card) + 2, (counts.get(rankOf(card) + 2) ?? 0) + 1)
  return [...counts].sort(([a, many], [b, more]) => more - many || b - a).map(([rank]) => rank)
}

const isWheel = ([first, second]: number[]) => first === 14 && second === 5

interface Leading {
  /** Names of the two leading ranks. */
  first: string
  second: string
  /** The first one as a single letter. */
  letter: string
  suit: DeckCard['suit']
}

/** By the hand's rank, in Russian and in English. */
const DESCRIPTIONS: Record<number, (hand: Leading) => [string, string]> = {
  1: ({ first }) => [`Старшая карта ${first}`, `${first} High`],
  2: ({ first }) => [`Пара ${first}`, `Pair of ${first}s`],
  3: ({ first, second }) => [`Две пары: ${first} и ${second}`, `Two Pair, ${first}s and ${second}s`],
  4: ({ first }) => [`Тройка ${first}`, `Three ${first}s`],
  5: ({ first }) => [`Стрит до ${first}`, `${first}-high Straight`],
  6: ({ first, suit }) => [
    `Флеш ${SUIT_NAMES_RU[suit]} до ${first}`,
    `${first}-high ${SUIT_NAMES_EN[suit]} Flush`,
  ],
  7: ({ first, second }) => [`Фулл-хаус: ${first} на ${second}`, `${first}s full of ${second}s`],
  8: ({ first }) => [`Каре ${first}`, `Four ${first}s`],
  9: ({ first, letter, suit }) => [
    `Стрит-флеш до ${letter} ${SUIT_SYMBOLS[suit]}`,
    `${first}-high Straight Flush`,
  ],
  10: ({ suit }) => [`Роял-флеш ${SUIT_SYMBOLS[suit]}`, `Royal Flush of ${SUIT_NAMES_EN[suit]}`],
}

/** The best five of five to seven cards, in words. */
export function evaluateBestHand(cards: readonly DeckCard[]): HandEvaluation {
  if (cards.length < 5) throw new Error('Need at least 5 cards to evaluate')
  const codes = cards.map(toCard)
  const value = evaluate(codes)
  const rank = categoryOf(value)
  const five = bestFive(codes)
  const ranks = leadingRanks(five)
  const isLow = (rank === 5 || rank === 9) && isWheel(ranks)
  const [first = 0, second = 0] = isLow ? ranks.slice(1) : ranks
  const [description = '', descriptionEn = ''] =
    DESCRIPTIONS[rank]?.({
      first: RANK_NAMES_EN[first] ?? '',
      second: RANK_NAMES_EN[second] ?? '',
      letter: RANK_CHARS[first] ?? '',
      suit: cards[codes.indexOf(five[0] ?? -1)]?.suit ?? 'spades',
    }) ?? []
  const names = { name: HAND_NAMES_RU[rank] ?? '', nameEn: HAND_NAMES_EN[rank] ?? '' }
  return { value, rank, ...names, description, descriptionEn }
}

/** Who wins a showdown, as places in the list: several where the best hands are equal. */
export function findWinners(hands: readonly HandEvaluation[]): number[] {
  const best = Math.max(...hands.map(({ value }) => value))
  return hands.flatMap(({ value }, index) => (value === best ? [index] : []))
}
