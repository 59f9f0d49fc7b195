/*
 * Holds the words and signs for ranks, suits and hands, looked up by number or by suit. Two
 * numberings meet here: ranks run from 2 to 14 as in `DeckCard`, hands from 1 to 10 as
 * `categoryOf` gives them. A number outside the tables gives undefined at run time, which the code
 * that reads them replaces with an empty string.
 */
import type { Suit } from './deck.ts'

/**
 * Ten is `T`, so that every rank takes one character. The keys are two higher than the ranks in
 * `codes.ts`, where a two is 0.
 */
export const RANK_CHARS: Record<number, string> = {
  2: '2',
  3: '3',
  4: '4',
  5: '5',
  6: '6',
  7: '7',
  8: '8',
  9: '9',
  10: 'T',
  11: 'J',
  12: 'Q',
  13: 'K',
  14: 'A',
}

/**
 * These stand in the Russian descriptions as well, as in "Стрит до Five".
 */
export const RANK_NAMES_EN: Record<number, string> = {
  2: 'Deuce',
  3: 'Three',
  4: 'Four',
  5: 'Five',
  6: 'Six',
  7: 'Seven',
  8: 'Eight',
  9: 'Nine',
  10: 'Ten',
  11: 'Jack',
  12: 'Queen',
  13: 'King',
  14: 'Ace',
}

/**
 * Keyed by `Suit`, so a suit without an entry doesn't compile.
 */
export const SUIT_SYMBOLS: Record<Suit, string> = { hearts: '♥', diamonds: '♦', clubs: '♣', spades: '♠' }

export const SUIT_NAMES_RU: Record<Suit, string> = {
  hearts: 'Черви',
  diamonds: 'Бубны',
  clubs: 'Трефы',
  spades: 'Пики',
}

export const SUIT_NAMES_EN: Record<Suit, string> = {
  hearts: 'Hearts',
  diamonds: 'Diamonds',
  clubs: 'Clubs',
  spades: 'Spades',
}

/** By the category that `evaluate` gives, from 1. */
export const HAND_NAMES_RU: Record<number, string> = {
  1: 'Старшая карта',
  2: 'Пара',
  3: 'Две пары',
  4: 'Тройка',
  5: 'Стрит',
  6: 'Флеш',
  7: 'Фулл-хаус',
  8: 'Каре',
  9: 'Стрит-флеш',
  10: 'Роял-флеш',
}

/**
 * The numbers must stay in step with those that `evaluate` passes to `worth`, and with the Russian
 * names above.
 */
export const HAND_NAMES_EN: Record<number, string> = {
  1: 'High Card',
  2: 'Pair',
  3: 'Two Pair',
  4: 'Three of a Kind',
  5: 'Straight',
  6: 'Flush',
  7: 'Full House',
  8: 'Four of a Kind',
  9: 'Straight Flush',
  10: 'Royal Flush',
}
