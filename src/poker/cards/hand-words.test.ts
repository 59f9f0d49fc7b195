/*
 * Checks how hands are put into words and which cards are marked as making them, from short codes
 * to the finished names. One group of tests reads codes into `DeckCard`s for `evaluateBestHand`
 * and `findWinners`. The others pass the strings on as they are to `handNameEvaluator`,
 * `safeHandName` and `evaluateShowdown`, so those also cover reading "10h", odd letter sizes and
 * backs.
 */
import { expect, it } from 'vitest'
import { createDeck, type DeckCard } from './deck.ts'
import { evaluateBestHand, findWinners } from './describe-hand.ts'
import { handNameEvaluator, safeHandName } from './hand-name.ts'
import { RANK_CHARS } from './names.ts'
import { evaluateShowdown } from './showdown.ts'

/**
 * Keyed like `Th`: the rank's character and the first letter of the suit, which differs for all
 * four suits.
 */
const deck = new Map(createDeck().map((card) => [`${RANK_CHARS[card.rank]}${card.suit.charAt(0)}`, card]))
/**
 * The cast hides a code that isn't in the map, so cases must be spelled exactly: `Th`, not "10h"
 * or "th", with single spaces.
 */
const read = (cards: string) => cards.split(' ').map((code) => deck.get(code) as DeckCard)

// The first two are straights in which the ace counts low, so they are named after the five. The
// last one has an ace and a five too, but no straight, and stays ace-high.
it.each([
  ['Ah 2c 3d 4s 5h Kd Kc', 'Стрит до Five', 'Five-high Straight'],
  ['As 2s 3s 4s 5s', 'Стрит-флеш до 5 ♠', 'Five-high Straight Flush'],
  ['Th Jh Qh Kh Ah 9h 2c', 'Роял-флеш ♥', 'Royal Flush of Hearts'],
  ['3c Kd Kh 3s Ks 3d 2c', 'Фулл-хаус: King на Three', 'Kings full of Threes'],
  ['2c 2d 7h 7s Ac Ad Js', 'Две пары: Ace и Seven', 'Two Pair, Aces and Sevens'],
  ['Ac 5d 9c 7c 2c 4c 5s', 'Флеш Трефы до Ace', 'Ace-high Clubs Flush'],
  ['Ac 5d 3h 4s 9c', 'Старшая карта Ace', 'Ace High'],
])('describes %s', (cards, description, descriptionEn) => {
  expect(evaluateBestHand(read(cards))).toMatchObject({ description, descriptionEn })
})

it('lets everybody win who plays the board', () => {
  // The leading space parts the board from the hole cards put before it.
  const board = ' 5c 6d 7h 8s 9c'
  // The board is a straight to nine. Even 3s 4s only adds lower straights, so all three are worth
  // the same; the tens below make a straight to ten and win alone.
  const hands = ['2c 2d', 'Ah Kh', '3s 4s'].map((hole) => evaluateBestHand(read(hole + board)))
  expect(findWinners(hands)).toEqual([0, 1, 2])
  expect(findWinners([...hands, evaluateBestHand(read(`Th Ts${board}`))])).toEqual([3])
})

// With two backs only three sevens are left, and below five cards nothing better than a pair is
// named. The last three have nine cards: there a flush beats a straight or three aces, but aces
// full of nines beat the flush.
it.each([
  ['7c 7d', '7h 2s Kd', 'Сет'],
  ['7c 2d', '7h 7s Kd', 'Трипс'],
  ['2c Kd', '7h 7s 7d 9c 4c', 'Трипс'],
  ['10h kh', 'Ah QH JH', 'Роял-флеш'],
  ['?? ??', '7h 7s 7d', 'Пара'],
  ['As 2d 3h 4c', 'Ks 9s 5s 8s Jd', 'Флеш'],
  ['As Ad 2h 4c', 'Ks 9s 5s 8s Ac', 'Флеш'],
  ['As Ad 9h 4c', 'Ks 9s 5s 8s Ac', 'Фулл-хаус'],
])('names what %s holds with %s', (hole, board, name) => {
  expect(handNameEvaluator(hole.split(' '), board.split(' '))).toBe(name)
})

it('names nothing before the flop', () => {
  expect(safeHandName(['As', 'Ad'], [])).toBeUndefined()
})

// The last two columns are places in the hole and on the board. A royal flush on the board leaves
// the player's own list empty.
it.each([
  ['2c 3d', 'As Ks Qs Js Ts', 'Royal Flush', [], [0, 1, 2, 3, 4]],
  ['Kc Kd', 'Qh Qs 2c 2d As', 'Two Pair', [0, 1], [0, 1, 4]],
  ['10H 9c', 'Jh Qd 8s', 'Straight', [0, 1], [0, 1, 2]],
  ['?? ??', 'Jh Qd 8s', undefined, undefined, undefined],
])('marks the cards that make %s with %s', (hole, board, handName, own, shared) => {
  // Null becomes an empty object, which is what the case with backs expects.
  const shown = evaluateShowdown(hole.split(' '), board.split(' ')) ?? {}
  expect(shown).toEqual(
    handName
      ? expect.objectContaining({ handName, winningCardIndices: own, communityCardIndices: shared })
      : {},
  )
})

// With any five cards this would be four aces. Two own aces with Ac Kd Kh make a full house; which
// two of the three aces are taken makes no difference to its worth, so only their number is
// checked.
it('counts exactly two of four own cards', () => {
  const shown = evaluateShowdown(['Ah', 'Ad', 'As', 'Kc'], ['Ac', 'Kd', 'Kh', '2s', '3s'], true)
  expect(shown).toMatchObject({ handName: 'Full House', winningCardIndices: { length: 2 } })
})
