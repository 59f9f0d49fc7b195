/*
 * Pins down hand ratings, board reading, hand names, seat positions and the bot's decisions,
 * mostly through tables of cases. Cards are written as text and split into codes, and decisions
 * run with a fixed number in place of chance, so their results repeat. Many rows sit in pairs on
 * either side of a threshold, so that a shifted limit makes a row fail.
 */
import { expect, it } from 'vitest'
import { type BotSituation, calculatePotOdds, decideBotAction, getPositionFromSeat } from './bot-strategy.ts'
import { analyzeBoardTexture, classifyPreflopHand, evaluateMadeHand, getHandKey } from './card-strength.ts'

/**
 * Splitting an empty string gives one empty code, so the filter is what turns it into no cards.
 */
const cards = (text: string) => text.split(' ').filter(Boolean)

// AKo comes to 90 + (14 - 10) * 2 = 98. A7s is on no list and scores 28 + 8 + 10 = 46, past the 45
// that makes it speculative; K9s stops at 26 + 8 + 10 = 44.
it.each([
  ['As Kd', 'AKo', 'premium', 98],
  ['Kd as', 'AKo', 'premium', 98],
  ['8h 8c', '88', 'strong', 75],
  ['Js Ts', 'JTs', 'medium', 65],
  ['5h 5c', '55', 'speculative', 40],
  ['9s 8s', '98s', 'speculative', 50],
  ['Ah 7h', 'A7s', 'speculative', 46],
  ['Kh 9h', 'K9s', 'trash', 44],
  ['7h 2c', '72o', 'trash', 14],
  ['Ah', '', 'trash', 0],
])('rates %s', (hand, key, category, strength) => {
  expect(getHandKey(cards(hand))).toBe(key)
  expect(classifyPreflopHand(cards(hand))).toMatchObject({ category, strength })
})

// A pair counts towards a run, so Kh Kd 2c has a straight draw; the ace counts as 14, so the run
// in Ah 2c 3d is just the 2 and the 3.
it.each([
  ['', 'dry', false, false],
  ['Kh 8d 2c', 'dry', false, false],
  ['Kh Kd 2c', 'wet', false, true],
  ['Ah 2c 3d', 'wet', false, true],
  ['Kh 8h 2c', 'wet', true, false],
  ['5h 7c 9d', 'dangerous', false, true],
  ['Kh 8h 2h', 'dangerous', false, false],
])('reads the board %s', (board, texture, flushDraw, straightDraw) => {
  expect(analyzeBoardTexture(cards(board))).toEqual({ texture, flushDraw, straightDraw })
})

it.each([
  ['Ah Kh', 'Qd Jc Th 2h 5h', 6, 'Флеш'],
  ['Ah Kh', 'Qh Jh Th 2c 3d', 10, 'Роял-флеш'],
  ['Ah 2h', '3h 4h 5h', 9, 'Стрит-флеш'],
  ['7h 7c', '7d 2s Kh', 4, 'Сет/Трипс'],
  ['ah ac', '', 2, 'Пара'],
  ['??', '??', 1, 'Старшая карта'],
])('names %s on %s', (hand, board, rank, name) => {
  expect(evaluateMadeHand(cards(hand), cards(board))).toEqual({ rank, name })
})

it('knows where a seat lies from the dealer', () => {
  // Seat 0 minus dealer 8 is -8, which wraps to offset 4 at a table of six.
  expect(getPositionFromSeat(0, 8, 6)).toBe('middle')
  const around = (players: number) =>
    Array.from({ length: players }, (_, seat) => getPositionFromSeat(seat, 0, players)).join(' ')
  expect(around(6)).toBe('button blinds blinds middle middle late')
  expect(around(9)).toBe('button blinds blinds early middle middle middle late late')
  expect([calculatePotOdds(0, 50), calculatePotOdds(25, 75)]).toEqual([100, 25])
})

/**
 * Rows override parts of this turn; aggression is left out, so the default of 50 applies.
 */
const TURN: BotSituation = {
  holeCards: [],
  board: [],
  pot: 100,
  currentBet: 0,
  myBet: 0,
  stack: 1000,
  phase: 'preflop',
  position: 'middle',
  playersInHand: 2,
  isFacingRaise: false,
}
/**
 * With 20 to call, a 3-bet comes to 60.
 */
const FACING = { currentBet: 20, isFacingRaise: true }

// What a bot holds, what lies open, what differs, how the dice fall (from 0 to 1), and what it does.
it.each<[string, string, Partial<BotSituation>, number, string]>([
  ['As Ad', '', { ...FACING, stack: 150 }, 0, 'allin'],
  ['As Ad', '', { ...FACING, stack: 200 }, 0, 'raise 60'],
  ['As Ad', '', { currentBet: 10, pot: 15 }, 0, 'raise 47'],
  ['Ts Td', '', { ...FACING, position: 'late' }, 0.49, 'raise 60'],
  ['Ts Td', '', { ...FACING, position: 'late' }, 0.5, 'call'],
  ['Ts Td', '', { ...FACING, stack: 66 }, 0, 'fold'],
  ['7s 7d', '', { isFacingRaise: true }, 0, 'fold'],
  ['7s 7d', '', { position: 'early' }, 0, 'check'],
  ['5s 5d', '', { ...FACING, playersInHand: 3 }, 0, 'call'],
  ['5s 5d', '', { position: 'button' }, 0.3, 'check'],
  ['7s 2d', '', { position: 'button' }, 0.14, 'raise 250'],
  ['7s 2d', '', { position: 'late' }, 0, 'check'],
  ['Ks 8d', 'Kh 8c 2s', {}, 0.5, 'raise 66'],
  ['Ks 8d', 'Kh 8h 2s', {}, 0.1, 'check'],
  ['8s 8d', '8h Kc Ks', FACING, 0, 'raise 100'],
  ['8s 8d', '8h Kc Ks', { currentBet: 20, stack: 199 }, 0, 'allin'],
  ['Ks Qd', 'Kh 8c 2s', { currentBet: 74 }, 0, 'call'],
  ['Ks Qd', 'Kh 8c 2s', { currentBet: 75 }, 0, 'fold'],
  ['9s 6d', '9h 2c Ks', { currentBet: 33 }, 0, 'call'],
  ['9s 6d', '9h 2c Ks', { currentBet: 34 }, 0, 'fold'],
  ['As 4s', 'Ks 8s 2h', { currentBet: 53, stack: 100 }, 0, 'call'],
  ['As 4s', 'Ks 8s 2h', { currentBet: 54, stack: 100 }, 0, 'fold'],
  ['As 4s', 'Ks 8s 2h', {}, 0.34, 'raise 66'],
  ['Js 4d', 'Kh 8c 2s', { position: 'late' }, 0.19, 'raise 66'],
  ['Js 4d', 'Kh 8c 2s', { position: 'button' }, 0, 'check'],
  ['Js 4d', 'Kh 8c 2s', { currentBet: 49 }, 0.04, 'call'],
  ['Js 4d', 'Kh 8c 2s', { currentBet: 49 }, 0.05, 'fold'],
])('holds %s on "%s", %o, at %d: %s', (hand, board, change, chance, expected) => {
  const phase = board ? 'flop' : 'preflop'
  const turn = { ...TURN, holeCards: cards(hand), board: cards(board), phase, ...change }
  // A dare succeeds when the number times 100 is below its part of 50: for a part of 0.3 the limit
  // is 15, so 0.14 raises.
  const { action, amount } = decideBotAction(turn, () => chance)
  expect([action, amount].filter((part) => part !== undefined).join(' ')).toBe(expected)
})
