/*
 * Plays random hands to their end and checks the rules in hand.ts against second, simpler versions
 * of the same rules. One integer seeds a generator from which the table, the acts, the rake and
 * the number of boards are drawn in turn, so the same integer gives the same hand again. isLegal
 * judges each act beside act itself, and paySlowly shares out the chips beside settle; a
 * difference throws. Since all draws come from one sequence, a draw added early changes what the
 * later ones give.
 */
import fc from 'fast-check'
import { it } from 'vitest'
import { DECK_SIZE } from '../../../src/poker/cards/codes.ts'
import { evaluate } from '../../../src/poker/cards/evaluate.ts'
import { findStraddles, firstPositions, nextPositions } from './blinds.ts'
import {
  type Act,
  act,
  canRunTwice,
  dealHand,
  type Hand,
  type HandSetup,
  type Options,
  optionsOf,
  pullIntoRange,
  type Rake,
  runOut,
  settle,
} from './hand.ts'

const BIG_BLIND = 10

/** Numbers from 0 to 1 that follow from the first one. */
function chanceOf(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    // `>>> 0` makes the 32 bits unsigned before the division, so the result is at least 0 and
    // stays below 1; `below` needs that to stay under its limit.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

type Chance = () => number

const below = (chance: Chance, limit: number) => Math.floor(chance() * limit)

function shuffle(chance: Chance, length: number): number[] {
  const cards = Array.from({ length }, (_, index) => index)
  for (let index = length - 1; index > 0; index--) {
    const other = below(chance, index + 1)
    ;[cards[index], cards[other]] = [cards[other] as number, cards[index] as number]
  }
  return cards
}

/** A table with anything that its settings allow. */
function anySetup(chance: Chance): HandSetup {
  const isOften = chance() < 0.5
  // Leaves out 0 to 7 of the nine shuffled seats, so 2 to 9 players remain, and not in the order
  // of their numbers.
  const seats = shuffle(chance, 9).slice(below(chance, 8))
  const depth = chance() < 0.3 ? 30 : 300
  const players = seats.map((seat) => ({
    seat,
    stack: 1 + below(chance, depth),
    wantsStraddle: chance() < 0.5,
    ...(chance() < 0.1 && { post: { live: below(chance, 2) * BIG_BLIND, dead: 5 } }),
  }))
  // Whoever played the last hand may have left since, and so may the one before the button.
  const last = firstPositions(below(chance, 9), shuffle(chance, 9).slice(below(chance, 7)))
  const positions = isOften ? nextPositions(last, seats) : firstPositions(seats[0] as number, seats)
  const straddles = findStraddles(positions, players, {
    straddleEnabled: chance() < 0.3,
    mississippiStraddleEnabled: chance() < 0.5,
    maxStraddleCount: 1 + below(chance, 2),
    bigBlindAmount: BIG_BLIND,
  })
  const anyAnte = () => (chance() < 0.2 ? 1 + below(chance, 25) : 0)
  return {
    ...positions,
    players,
    smallBlindAmount: 5,
    bigBlindAmount: BIG_BLIND,
    ante: anyAnte(),
    buttonAnte: anyAnte(),
    bigBlindAnte: anyAnte(),
    straddles,
    ...(chance() < 0.1 && { bombPot: { multiplier: 2 + below(chance, 9), isDoubleBoard: chance() < 0.5 } }),
    deck: shuffle(chance, DECK_SIZE),
  }
}

/**
 * Repeats are weights: four draws in ten are calls and only one is a fold, so more hands get past
 * the first street.
 */
const KINDS = ['fold', 'check', 'check', 'call', 'call', 'call', 'call', 'raise', 'bet', 'allin'] as const

function anyAct(chance: Chance, { raise }: Options): Act {
  const kind = KINDS[below(chance, KINDS.length)] as Act['kind']
  const { from, to } = raise ?? { from: 0, to: 100 }
  // Runs from -0.1 to almost 1.2, small values being the likeliest, so some amounts fall outside
  // the range on either side. For a range of 20 to 120, a draw of 0 gives 10 and a draw of 0.5
  // gives 26.
  const share = chance() ** 3 * 1.3 - 0.1
  return { kind, amount: chance() < 0.05 ? from + 0.5 : Math.round(from + share * (to - from)) } as Act
}

function isLegal(wanted: Act, { canCheck, toCall, raise }: Options): boolean {
  if (wanted.kind === 'fold') return true
  if (wanted.kind === 'check') return canCheck
  if (wanted.kind === 'call') return !canCheck
  if (wanted.kind === 'allin') return toCall > 0 || raise !== null
  const { amount } = wanted
  return raise !== null && Number.isInteger(amount) && amount >= raise.from && amount <= raise.to
}

/** Chip by chip: whoever has put in as many and is still there can win it. */
function paySlowly(hand: Hand, { percent, cap }: Rake): Map<number, number> {
  const { seats, board, secondBoard, button } = hand
  // Seats up to the button are moved behind the others: with the button at 3, seats 1, 3 and 5
  // come as 5, 1, 3.
  const leftOfButton = (seat: number) => (seat > button ? seat : seat + 100)
  const alive = seats
    .filter(({ isFolded }) => !isFolded)
    .sort((one, other) => leftOfButton(one.seat) - leftOfButton(other.seat))
  const boards = secondBoard ? [board, secondBoard] : [board]
  const players = alive.map(({ seat, cards, total, dead }) => ({
    seat,
    live: total - dead,
    worth: boards.map((open) => (alive.length > 1 ? evaluate([...cards, ...open]) : 0)),
  }))
  const paid = new Map<number, number>()
  const pay = (seat: number) => paid.set(seat, (paid.get(seat) ?? 0) + 1)
  const pots = [{ players, chips: sum(seats.map(({ dead }) => dead)) }]
  for (let chip = 1, from = seats; ; chip++) {
    from = from.filter(({ total, dead }) => total - dead >= chip)
    if (!from.length) break
    const able = players.filter(({ live }) => live >= chip)
    // A layer stays in the last pot while the same players can win it, or if all who reached it
    // have folded. With 100, 300 and 300 from three who are still in, the 101st chip opens a
    // second pot for two.
    const pot = pots.at(-1) as (typeof pots)[number]
    // A chip that nobody else matched goes back to its owner, outside the pots and so free of
    // rake.
    if (from.length === 1 && able[0]) pay(able[0].seat)
    else if (!able.length || able.length === pot.players.length) pot.chips += from.length
    else pots.push({ players: able, chips: from.length })
  }
  // Rounded down, and nothing without a board: 5 percent of 110 is 5. A cap of 0 means no cap.
  let rake = board.length ? Math.floor((sum(pots.map(({ chips }) => chips)) * percent) / 100) : 0
  if (cap && rake > cap) rake = cap
  for (const pot of pots) {
    for (; rake && pot.chips; rake--) pot.chips--
    const winners = boards.map((_, index) => {
      const best = Math.max(...pot.players.map(({ worth }) => worth[index] as number))
      return pot.players.filter(({ worth }) => worth[index] === best)
    })
    // Chips go to the boards in turn, and on each board to its winners in turn from the left of
    // the button. Of 5 chips on two boards the first gets 3, and two winners there take 2 and 1.
    for (let chip = 0; chip < pot.chips; chip++) {
      const able = winners[chip % boards.length] as typeof players
      pay(able[Math.floor(chip / boards.length) % able.length]?.seat as number)
    }
  }
  return paid
}

const sum = (numbers: Iterable<number>) => [...numbers].reduce((total, number) => total + number, 0)

function playAny(seed: number) {
  const chance = chanceOf(seed)
  const setup = anySetup(chance)
  const chips = sum(setup.players.map(({ stack }) => stack))
  const hold = (isRight: boolean, words: string) => {
    if (!isRight) throw new Error(`${words}: ${JSON.stringify(setup)}`)
  }
  let hand = dealHand(setup)
  for (let asked = 0; hand.toAct !== null; asked++) {
    hold(asked < 500, 'The hand never ends')
    const options = optionsOf(hand) as Options
    const seat = hand.toAct
    const wanted = anyAct(chance, options)
    hold(typeof act(hand, (seat + 1) % 9, wanted) === 'string', 'Somebody acts out of turn')
    const next = act(hand, seat, wanted)
    hold(
      (typeof next !== 'string') === isLegal(wanted, options),
      `${JSON.stringify(wanted)} is judged wrongly`,
    )
    const mended = typeof next === 'string' ? act(hand, seat, pullIntoRange(hand, seat, wanted)) : next
    hold(typeof mended !== 'string', `${JSON.stringify(wanted)} can't be pulled into range`)
    hand = mended as Hand
    hold(
      hand.seats.every(({ stack }) => stack >= 0),
      'A stack is negative',
    )
  }
  const alive = hand.seats.filter(({ isFolded }) => !isFolded)
  // Dead chips answer no bet, so they are left out. Whoever has put in less than the highest must
  // have no chips behind, unless all others have folded.
  const highest = Math.max(...alive.map(({ total, dead }) => total - dead))
  hold(
    alive.every(({ stack, total, dead }) => !stack || total - dead === highest || alive.length === 1),
    'Somebody has not answered a bet',
  )
  const rake = { percent: below(chance, 3) * 2.5, cap: below(chance, 2) * 7 }
  const final = canRunTwice(hand) && chance() < 0.5 ? runOut(hand, 2) : runOut(hand)
  const outcome = settle(final, rake)
  const left = sum(final.seats.map(({ stack }) => stack))
  hold(sum(outcome.paid.values()) + outcome.rake + left === chips, 'Chips are lost or made')
  const slowly = paySlowly(final, rake)
  hold(
    final.seats.every(({ seat }) => (outcome.paid.get(seat) ?? 0) === (slowly.get(seat) ?? 0)),
    `${JSON.stringify([...outcome.paid])} instead of ${JSON.stringify([...slowly])}`,
  )
}

it('ends every hand with each chip where it belongs, whatever is asked of it', () => {
  // A smaller integer gives an unrelated hand, not a simpler one, so shrinking a failure would be
  // of no use.
  fc.assert(fc.property(fc.noShrink(fc.integer()), playAny), { numRuns: 100_000 })
})
