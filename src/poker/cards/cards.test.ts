/*
 * Tests hand evaluation, card codes and dealing. The evaluator is held to the known counts of
 * five-card hands and then to close comparisons, in which a higher value means a better hand.
 */
import { expect, it } from 'vitest'
import { DECK_SIZE, fromCode, toCode } from './codes.ts'
import { createDeck, dealCards, dealHands, shuffleDeck } from './deck.ts'
import { bestFive, categoryOf, evaluate } from './evaluate.ts'

const read = (hand: string) => hand.split(' ').map((code) => fromCode(code) ?? Number.NaN)

it('finds each kind of hand as often as there are such hands', () => {
  const found = new Array<number>(11).fill(0)
  const five = [0, 0, 0, 0, 0]
  // Each index starts above the one before it, so the loops meet every set of five cards once,
  // 2,598,960 in all.
  for (let a = 0; a < DECK_SIZE; a++)
    for (let b = a + 1; b < DECK_SIZE; b++)
      for (let c = b + 1; c < DECK_SIZE; c++)
        for (let d = c + 1; d < DECK_SIZE; d++)
          for (let e = d + 1; e < DECK_SIZE; e++) {
            ;[five[0], five[1], five[2], five[3], five[4]] = [a, b, c, d, e]
            const category = categoryOf(evaluate(five))
            found[category] = Number(found[category]) + 1
          }
  // Categories start at 1, so slot 0 is dropped. The 4 royal flushes are counted apart from the
  // other 36 straight flushes.
  expect(found.slice(1)).toEqual([1302540, 1098240, 123552, 54912, 10200, 5108, 3744, 624, 36, 4])
})

it.each([
  ['the wheel is the lowest straight', 'Ah 2c 3d 4s 5h Kd Kc', '2c 3d 4s 5h 6c 9d 9c'],
  ['the third pair is no kicker above a higher card', 'Kh Kd 8s 8c 4h 4d 9s', 'Kc Ks 8h 8d 4s 4c Ts'],
  ['two threes are a full house of the higher', 'Qh Qd Qs 7c 7d 7h 2s', 'Ah Kh Kd Ks 7c 7d 2h'],
  ['the fifth card of a flush decides', 'Ah Jh 9h 6h 2h Kd Kc', 'Ah Jh 9h 6h 3h 2d 2c'],
  ['a flush beats the straight beside it', '5c 6d 7h 8h 9h Ts Jc', '2h 4h 7h 8h 9h Ts Jc'],
])('%s', (_, worse, better) => {
  expect(evaluate(read(worse))).toBeLessThan(evaluate(read(better)))
})

it('names the five cards of a hand and shares what the board has', () => {
  expect(bestFive(read('2c 2d Ah 9h 8h 7h 6h')).map(toCode)).toEqual(['Ah', '9h', '8h', '7h', '6h'])
  const board = ' Th Jh Qh Kh Ah'
  // The board is a royal flush by itself, so neither pair of hole cards matters.
  expect(evaluate(read(`2c 2d${board}`))).toBe(evaluate(read(`As Ac${board}`)))
  expect(fromCode('??')).toBeUndefined()
})

it('deals each card once', () => {
  const deck = createDeck()
  expect([deck.at(0)?.id, deck.at(-1)?.id]).toEqual(['2-hearts', '14-spades'])
  const shuffled = shuffleDeck(deck)
  expect(new Set(shuffled.map(({ id }) => id)).size).toBe(DECK_SIZE)
  const { playerHands, remainingDeck } = dealHands(shuffled, 4, 2)
  // Cards go out in blocks per player, so the second player gets the third and fourth cards. Four
  // hands of two leave 44.
  expect(playerHands[1]).toEqual(shuffled.slice(2, 4))
  expect(remainingDeck).toHaveLength(44)
  expect(() => dealCards(deck, 53)).toThrow('Cannot deal 53 cards from deck with 52 cards')
})
