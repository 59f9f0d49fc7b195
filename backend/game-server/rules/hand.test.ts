import fc from 'fast-check'
import { expect, it } from 'vitest'
import { DECK_SIZE, fromCode } from '../../../src/poker/cards/codes.ts'
import { evaluate } from '../../../src/poker/cards/evaluate.ts'
import { firstPositions, nextPositions, seatsAfter } from './blinds.ts'
import { type Act, act, dealHand, type Hand, optionsOf, settle } from './hand.ts'

const CARDS = Array.from({ length: DECK_SIZE }, (_, card) => card)

/** Cards that are named come first, in the order of dealing; the others follow. */
const deckOf = (codes: string) => {
  const named = codes.split(' ').flatMap((code) => fromCode(code) ?? [])
  return [...named, ...CARDS.filter((card) => !named.includes(card))]
}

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
    const next = act(state, Number(seat), { kind, amount: Number(amount) } as Act)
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
  expect([hand.turn, hand.smallBlind, hand.bigBlind]).toEqual([0, 1, 2])
  const limped = play(hand, '0 call', '1 call')
  expect(optionsOf(limped)).toEqual({ canCheck: true, toCall: 0, raise: { from: 200, to: 1000 } })
  const flop = play(limped, '2 check')
  expect([flop.phase, flop.board.length, flop.turn]).toEqual(['flop', 3, 1])
  expect(refusalOf(flop, 2, { kind: 'check' })).toMatch(/не ваш ход/)
})

it('opens no new raise by a short all-in, but by several that make up a full one', () => {
  const two = play(deal([1000, 150, 1000, 1000]), '3 raise 200', '0 call', '1 allin')
  expect(two.currentBet).toBe(200)
  const short = play(deal([1000, 250, 1000, 1000]), '3 raise 200', '0 call', '1 allin', '2 call')
  expect([short.currentBet, short.turn, optionsOf(short)?.raise]).toEqual([250, 3, null])
  expect(refusalOf(short, 3, { kind: 'raise', amount: 600 })).toMatch(/нельзя/)
  const several = play(deal([1000, 250, 310, 1000]), '3 raise 200', '0 call', '1 allin', '2 allin')
  expect(optionsOf(several)?.raise).toEqual({ from: 410, to: 1000 })
})

it('plays out the board once nobody has a decision, and gives back what nobody has matched', () => {
  const hand = play(deal([1000, 300, 40], '', 10), '0 allin', '1 allin')
  expect([hand.turn, hand.board.length]).toEqual([null, 5])
  expect(hand.seats.map(({ total }) => total)).toEqual([1000, 300, 40])
  const { paid } = settle(hand)
  expect(paid.get(0)).toBeGreaterThanOrEqual(700)
  expect([...paid.values()].reduce((sum, amount) => sum + amount, 0)).toBe(1340)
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
})

/** Layer by layer: whoever has put in so much and is still there can win that layer. */
function paySlowly(hand: Hand): Map<number, number> {
  const alive = hand.seats.filter(({ isFolded }) => !isFolded)
  const worth = new Map(
    alive.map(({ seat, cards }) => [seat, alive.length > 1 ? evaluate([...cards, ...hand.board]) : 1]),
  )
  const pots = new Map<string, number>()
  let last = ''
  for (let chip = 1; chip <= Math.max(...hand.seats.map(({ total }) => total)); chip++) {
    const seats = alive.filter(({ total }) => total >= chip).map(({ seat }) => seat)
    last = seats.length ? seats.join() : last
    pots.set(last, (pots.get(last) ?? 0) + hand.seats.filter(({ total }) => total >= chip).length)
  }
  const paid = new Map<number, number>()
  for (const [key, amount] of pots) {
    const seats = key.split(',').map(Number)
    const best = Math.max(...seats.map((seat) => worth.get(seat) ?? 0))
    const winners = seatsAfter(hand.button, seats).filter((seat) => worth.get(seat) === best)
    for (let chip = 0; chip < amount; chip++) {
      const seat = winners[chip % winners.length] as number
      paid.set(seat, (paid.get(seat) ?? 0) + 1)
    }
  }
  return paid
}

const anyHand = fc.record({
  stacks: fc.array(fc.integer({ min: 1, max: 600 }), { minLength: 2, maxLength: 9 }),
  button: fc.nat(8),
  ante: fc.constantFrom(0, 0, 3, 25),
  deck: fc.shuffledSubarray(CARDS, { minLength: DECK_SIZE }),
  acts: fc.infiniteStream(
    fc.record({
      kind: fc.constantFrom('fold', 'check', 'call', 'call', 'call', 'raise', 'bet', 'allin'),
      share: fc.double({ min: -0.2, max: 1.2, noNaN: true }),
      seat: fc.integer({ min: -1, max: 30 }),
    }),
  ),
})

it('ends every hand with each chip where it belongs, whatever is asked of it', () => {
  fc.assert(
    fc.property(anyHand, ({ stacks, button, ante, deck, acts }) => {
      const players = stacks.map((stack, seat) => ({ seat, stack }))
      const seats = players.map(({ seat }) => seat)
      const positions = firstPositions(button % seats.length, seats)
      let hand = dealHand({ players, ...positions, smallBlindAmount: 5, bigBlindAmount: 10, ante, deck })
      for (const { kind, share, seat } of acts) {
        const options = optionsOf(hand)
        if (!options || hand.turn === null) break
        const [from, to] = [options.raise?.from ?? 0, options.raise?.to ?? 0]
        const amount = Math.round(from + share * (to - from))
        const wanted = { kind, amount } as Act
        if (seat > 20) expect(refusalOf(hand, seat, wanted)).not.toBeNull()
        const isLegal =
          kind === 'fold' ||
          (kind === 'check' && options.canCheck) ||
          (kind === 'call' && !options.canCheck) ||
          (kind === 'allin' && (options.toCall > 0 || options.raise !== null)) ||
          (/raise|bet/.test(kind) && options.raise !== null && amount >= from && amount <= to)
        const next = act(hand, hand.turn, wanted)
        expect(typeof next !== 'string').toBe(isLegal)
        if (typeof next !== 'string') hand = next
      }
      const { paid } = settle(hand)
      expect(hand.seats.every(({ stack }) => stack >= 0)).toBe(true)
      const sum = (amounts: Iterable<number>) => [...amounts].reduce((total, amount) => total + amount, 0)
      expect(sum(paid.values()) + sum(hand.seats.map(({ stack }) => stack))).toBe(sum(stacks))
      expect(new Map([...paid].sort())).toEqual(new Map([...paySlowly(hand)].sort()))
    }),
    { numRuns: 3000 },
  )
})
