/*
 * Plays short hands through the betting engine with known stacks, and where cards matter with a
 * stacked deck, then compares turns, limits and payouts with sums worked out by hand. A hand is
 * dealt with the button at seat 0, driven on by a list of short texts, and run out or settled at
 * the end. Since an act returns a new state, one hand can be asked several questions or continued
 * more than once. The last test moves the blinds alone, without cards.
 */
import { expect, it } from 'vitest'
import { DECK_SIZE, fromCode } from '../../../src/poker/cards/codes.ts'
import { firstPositions, nextPositions } from './blinds.ts'
import {
  type Act,
  act,
  canRunTwice,
  dealHand,
  type Hand,
  optionsOf,
  pullIntoRange,
  runOut,
  settle,
} from './hand.ts'

const CARDS = Array.from({ length: DECK_SIZE }, (_, card) => card)

/** Cards that are named come first, in the order of dealing; the others follow. */
const deckOf = (codes: string) => {
  const named = codes.split(' ').flatMap((code) => fromCode(code) ?? [])
  // Named cards are left out of the rest, or they could be dealt a second time.
  return [...named, ...CARDS.filter((card) => !named.includes(card))]
}

/**
 * A seat's number is its index in the stacks. With two players seat 0 has the small blind, with
 * more it falls to seat 1. Dealing starts left of the button, so seat 0 gets the last card of each
 * round.
 */
const deal = (stacks: readonly number[], codes = '', ante = 0) => {
  const players = stacks.map((stack, seat) => ({ seat, stack }))
  const seats = players.map(({ seat }) => seat)
  const blinds = { smallBlindAmount: 50, bigBlindAmount: 100, ante }
  return dealHand({ players, ...firstPositions(0, seats), ...blinds, deck: deckOf(codes) })
}

/** `0 call`, `1 raise 300`: whose act, what, how much. */
function play(hand: Hand, ...acts: string[]): Hand {
  return acts.reduce((state, text) => {
    const [seat, kind, amount] = text.split(' ')
    // A fold, check, call or all-in has no third word, so its amount is NaN, which the engine
    // doesn't read for these kinds.
    const next = act(state, Number(seat), { kind, amount: Number(amount) } as Act)
    // A refusal comes back as a string; throwing names the act that failed instead of carrying the
    // text on as a state.
    if (typeof next === 'string') throw new Error(`${text}: ${next}`)
    return next
  }, hand)
}

const refusalOf = (hand: Hand, seat: number, wanted: Act) => {
  const answer = act(hand, seat, wanted)
  return typeof answer === 'string' ? answer : null
}

it('gives the big blind his option and goes round from the left of the button', () => {
  const hand = deal([1000, 1000, 1000])
  expect([hand.toAct, hand.smallBlind, hand.bigBlind]).toEqual([0, 1, 2])
  const limped = play(hand, '0 call', '1 call')
  // All bets stand at 100, yet seat 2 has only posted and not acted, so the turn still comes to
  // him.
  expect(optionsOf(limped)).toEqual({ canCheck: true, toCall: 0, raise: { from: 200, to: 1000 } })
  const flop = play(limped, '2 check')
  expect([flop.phase, flop.board.length, flop.toAct]).toEqual(['flop', 3, 1])
  expect(refusalOf(flop, 2, { kind: 'check' })).toMatch(/не ваш ход/)
})

it('opens no new raise by a short all-in, but by several that make up a full one', () => {
  const two = play(deal([1000, 150, 1000, 1000]), '3 raise 200', '0 call', '1 allin')
  // An all-in for 150 in total stays below the bet of 200 and counts as a call.
  expect(two.currentBet).toBe(200)
  const short = play(deal([1000, 250, 1000, 1000]), '3 raise 200', '0 call', '1 allin', '2 call')
  // Seat 3 answered 200 and now faces 250: 50 more is less than the full raise of 100.
  expect([short.currentBet, short.toAct, optionsOf(short)?.raise]).toEqual([250, 3, null])
  expect(refusalOf(short, 3, { kind: 'raise', amount: 600 })).toMatch(/нельзя/)
  const several = play(deal([1000, 250, 310, 1000]), '3 raise 200', '0 call', '1 allin', '2 allin')
  // From 200 to 310 is 110, enough to reopen; the next raise starts at 310 + 100.
  expect(optionsOf(several)?.raise).toEqual({ from: 410, to: 1000 })
})

it('leaves the board closed once nobody has a decision, and gives back what nobody has matched', () => {
  const hand = play(deal([1000, 300, 40], '', 10), '0 allin', '1 allin')
  expect([hand.toAct, hand.board.length, canRunTwice(hand)]).toEqual([null, 0, true])
  expect(hand.seats.map(({ total }) => total)).toEqual([1000, 300, 40])
  const { paid, returned } = settle(hand)
  // Seat 0 put in 1000 against at most 300.
  expect(returned).toEqual({ seat: 0, amount: 700 })
  expect([...paid.values()].reduce((sum, amount) => sum + amount, 0)).toBe(1340)
  expect(settle(runOut(hand)).paid).toEqual(paid)
})

it('opens the rest of the board twice from one deck, for half of each pot', () => {
  // Aces against kings; a burnt card before each street.
  const codes = 'Ah Kh Ad Kd 2c 3c 4c 8s 2d 9h 2s Th 5c Kc 5d 6s 7h 7d 7c'
  const turned = play(deal([333, 333], codes), '0 call', '1 check', '1 allin', '0 allin')
  expect(turned.board.length).toBe(3)
  const twice = runOut(turned, 2)
  expect(twice.secondBoard?.slice(0, 3)).toEqual(turned.board)
  expect(new Set([...twice.board, ...(twice.secondBoard ?? [])]).size).toBe(7)
  // Rake of 1 leaves 665: aces win 333 on the first board, the odd chip included, and a king on
  // the second board brings the other 332.
  expect([...settle(twice, { percent: 1, cap: 1 }).paid].sort()).toEqual([
    [0, 332],
    [1, 333],
  ])
})

it('pulls what a bot asks for to the nearest thing that it may do', () => {
  const raised = play(deal([1000, 1000, 1000]), '0 raise 200')
  const pull = (hand: Hand, seat: number, kind: string, amount = 0) =>
    pullIntoRange(hand, seat, { kind, amount } as Act)
  expect(pull(raised, 1, 'raise', 225)).toEqual({ kind: 'raise', amount: 300 })
  expect(pull(raised, 1, 'raise', 5000)).toEqual({ kind: 'raise', amount: 1000 })
  expect(pull(raised, 1, 'check')).toEqual({ kind: 'fold' })
  expect(pull(play(raised, '1 fold', '2 call'), 2, 'call')).toEqual({ kind: 'check' })
})

it('splits pots with odd chips left of the button, and takes rake from what was matched after a flop', () => {
  // Both others play the board; the third has folded an odd chip into it.
  const codes = '2h 2d 7s 3h 3d 8s 9c Ts Js Qs 9d Ks 9h As'
  const hand = play(deal([1000, 1000, 1000], codes), '0 raise 225', '1 call', '2 call')
  const shown = play(hand, '1 bet 201', '2 call', '0 fold', '1 check', '2 check', '1 check', '2 check')
  expect([...settle(shown).paid]).toEqual([
    [1, 539],
    [2, 538],
  ])
  // Of 1077 chips 5 percent is 53, which the cap cuts to 40.
  expect(settle(shown, { percent: 5, cap: 40 }).rake).toBe(40)
  const folded = play(deal([1000, 1000]), '0 fold')
  expect(settle(folded, { percent: 5, cap: 40 })).toMatchObject({ rake: 0, isUncontested: true })
})

it('moves the big blind by one player each hand, whoever comes and goes', () => {
  const table = [1, 3, 5, 8]
  const first = firstPositions(1, table)
  expect(first).toEqual({ button: 1, smallBlind: 3, bigBlind: 5 })
  // Whose small blind it would be has left: nobody pays it, and the button follows to his empty seat.
  const second = nextPositions(first, [1, 3, 8])
  expect(second).toEqual({ button: 3, smallBlind: 5, bigBlind: 8 })
  expect(nextPositions(second, [1, 3, 8])).toEqual({ button: 5, smallBlind: 8, bigBlind: 1 })
  const headsUp = nextPositions(second, [1, 8])
  expect(headsUp).toEqual({ button: 8, smallBlind: 8, bigBlind: 1 })
  expect(nextPositions(headsUp, [1, 4, 8])).toEqual({ button: 8, smallBlind: 1, bigBlind: 4 })
  // Seat 8, the last small blind, would no longer lie before 1 and 9 in order, so the button falls
  // back to the player before seat 1.
  expect(nextPositions(headsUp, [0, 1, 9])).toEqual({ button: 0, smallBlind: 1, bigBlind: 9 })
})
