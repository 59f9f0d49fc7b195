/*
 * Replays written-down hands and checks what the players have at the end, which records are
 * refused, and in what order hands are shown. `record` turns a row of stacks and a text such as '0
 * raise 225, 1 call' into a PlayedHand with default blinds, board and cards; replayHand plays and
 * settles it, and showdownOf reads the final hand. The expected numbers are whole stacks, so a
 * change in blinds, pots or odd chips shows in them.
 */
import { expect, it } from 'vitest'
import { fromCode } from '../../../src/poker/cards/codes.ts'
import { firstPositions } from './blinds.ts'
import type { Act } from './hand.ts'
import { type PlayedHand, replayHand } from './replay.ts'
import { showdownOf } from './showdown.ts'

const read = (codes: string) => codes.split(' ').flatMap((code) => fromCode(code) ?? [])

const HANDS = ['Ah Ad', 'Kh Kd', 'Qh Qd', '7c 2d'].map(read)
const [ACES, KINGS, QUEENS, NOTHING] = HANDS as [number[], number[], number[], number[]]
/**
 * Makes no straight or flush with any of the four hands, so the pairs win in the order of their
 * rank.
 */
const BOARD = read('3c 4s 8h 9d Js')
/**
 * The board alone is a royal flush, so all who can win a pot share it, and the odd chips show.
 */
const SHARED = read('Ts Js Qs Ks As')

/** From seat 0, the button, on; the blinds are 50 and 100, and the best cards lie in seat 0 unless others are named. */
function record(
  stacks: readonly number[],
  acts: string,
  rest: Partial<PlayedHand> = {},
  cards = HANDS,
): PlayedHand {
  // A stack of 0 leaves the seat empty, yet the seats after it keep their numbers.
  const players = stacks.flatMap((stack, seat) => (stack ? [{ seat, stack, cards: cards[seat] ?? [] }] : []))
  return {
    ...firstPositions(
      0,
      players.map(({ seat }) => seat),
    ),
    players,
    smallBlindAmount: 50,
    bigBlindAmount: 100,
    board: BOARD,
    acts: acts.split(', ').flatMap((text) => {
      const [seat, kind, amount] = text.split(' ')
      // An empty text still splits into one part, which has no kind; dropping it makes a record
      // without acts.
      return kind ? [{ seat: Number(seat), kind, amount: Number(amount) } as Act & { seat: number }] : []
    }),
    ...rest,
  }
}

/** Both check on so many streets. */
const check = (first: number, second: number, streets = 3) =>
  Array(streets).fill(`${first} check, ${second} check`).join(', ')

// The numbers are what each seated player ends with; empty seats are left out. With 100, 300 and
// 600 all in, seat 0 wins the main pot of 300, seat 1 the side pot of 400, and 300 that nobody
// matched go back to seat 2. When the board runs twice, 333 + 333 + 25 make 691 chips: 346 for the
// first board and 345 for the second. With rake only the matched 800 count: 5 percent is 40, cut
// to 30, so seat 0 ends with 770 + 600.
it.each<[string, PlayedHand, number[]]>([
  [
    'the big blind gets what is left',
    record([1000, 1000, 1000], '0 fold, 1 fold', { board: [] }),
    [1000, 950, 1050],
  ],
  [
    'a blind that is all-in wins as much from each',
    record([1000, 1000, 30], `0 call, 1 call, ${check(1, 0)}`, {}, [KINGS, QUEENS, ACES]),
    [1040, 900, 90],
  ],
  [
    'three stacks make a main and a side pot',
    record([100, 300, 600], '0 allin, 1 allin, 2 call'),
    [300, 400, 300],
  ],
  [
    'the odd chip goes to the first left of the button',
    record([1000, 1000, 1000], `0 raise 225, 1 call, 2 call, 1 bet 201, 2 call, 0 fold, ${check(1, 2, 2)}`, {
      board: SHARED,
    }),
    [775, 1113, 1112],
  ],
  [
    'each pot has its own odd chips',
    record(
      [1000, 101, 1000, 1000],
      `3 call, 0 call, 1 allin, 2 call, 3 call, 0 call, 2 bet 101, 3 call, 0 raise 303, 2 call, 3 fold, ${check(2, 0, 2)}`,
      { board: SHARED },
    ),
    [1083, 135, 1085, 798],
  ],
  [
    'nobody answers a big blind that is smaller than the small one',
    record([1000, 30], '', {}, [KINGS, ACES]),
    [970, 60],
  ],
  [
    'a short stack pays its blind before the ante',
    record([1000, 1000, 110], `0 call, 1 call, ${check(1, 0)}`, { ante: 25 }, [KINGS, QUEENS, ACES]),
    [905, 875, 330],
  ],
  [
    'the ante that the big blind pays can be won by everybody',
    record([100, 1000, 1000], `0 allin, 1 call, 2 check, ${check(1, 2)}`, { bigBlindAnte: 100 }),
    [400, 900, 800],
  ],
  [
    'whose last chips went as the ante of the button plays for as many',
    record([10, 1000, 1000], `1 call, 2 check, ${check(1, 2)}`, { buttonAnte: 25 }),
    [30, 1080, 900],
  ],
  [
    'who makes up for his blinds may check, and the dead one stays',
    record([1000, 1000, 1000, 1000], '3 check, 0 fold, 1 fold, 2 check, 2 check, 3 bet 100, 2 fold', {
      players: HANDS.map((cards, seat) => ({
        seat,
        stack: 1000,
        cards,
        ...(seat === 3 && { post: { live: 100, dead: 50 } }),
      })),
      board: BOARD.slice(0, 3),
    }),
    [1000, 950, 900, 1150],
  ],
  [
    'who straddles acts last and may raise',
    record([1000, 1000, 1000, 1000], '0 call, 1 fold, 2 call, 3 raise 400, 0 fold, 2 fold', {
      straddles: [3],
      board: [],
    }),
    [800, 950, 800, 1450],
  ],
  [
    'the small blind begins after a straddle from the button',
    record([1000, 1000, 1000, 1000], '1 fold, 2 fold, 3 fold', { straddles: [0], board: [] }),
    [1150, 950, 900, 1000],
  ],
  [
    'two boards halve each pot, the odd chip lies on the first',
    record([1000, 1000, 101], check(1, 0), {
      bombPot: { multiplier: 2, isDoubleBoard: true },
      secondBoard: read('Ks 5s 5d Qc Th'),
    }),
    [1051, 1050, 0],
  ],
  [
    'the board runs twice',
    record([333, 1000, 333], '0 allin, 1 fold, 2 call', {
      smallBlindAmount: 25,
      secondBoard: read('Qs 5s 5d 6c Th'),
    }),
    [346, 975, 345],
  ],
  [
    'two short all-ins open the raise again',
    record([1000, 250, 310, 1000], '3 raise 200, 0 call, 1 allin, 2 allin, 3 raise 410, 0 fold', {}, [
      KINGS,
      ACES,
      QUEENS,
      NOTHING,
    ]),
    [800, 950, 120, 690],
  ],
  [
    'what was folded above an all-in lies in the side pot',
    record([1000, 1000, 150, 1000], '3 raise 300, 0 call, 1 fold, 2 allin, 3 bet 200, 0 fold'),
    [700, 950, 500, 1000],
  ],
  [
    'rake is taken from what was matched, up to its cap',
    record([1000, 400], '0 allin, 1 call', { rake: { percent: 5, cap: 30 } }),
    [1370, 0],
  ],
  [
    'there is no rake before a flop',
    record([1000, 1000], '0 raise 300, 1 fold', { rake: { percent: 5, cap: 0 }, board: [] }),
    [1100, 900],
  ],
  [
    'odd chips are counted from a button in an empty seat',
    record([1000, 1000, 0, 1000], `1 call, 3 fold, 0 check, ${check(0, 1)}`, {
      button: 2,
      smallBlind: 3,
      bigBlind: 0,
      smallBlindAmount: 25,
      board: SHARED,
    }),
    [1013, 1012, 975],
  ],
  [
    'nobody has paid a small blind, and the big one gets back his own ante',
    record([1000, 0, 1000, 1000], '3 fold, 0 fold', {
      smallBlind: 1,
      bigBlind: 2,
      bigBlindAnte: 16,
      board: [],
    }),
    [1000, 1000, 1000],
  ],
])('plays again: %s', (_, played, expected) => {
  // The stacks are what was left behind when the betting ended; what is paid comes on top and
  // includes chips that nobody matched. A seat missing from `paid` adds nothing.
  const { hand, outcome } = replayHand(played)
  expect(hand.seats.map(({ seat, stack }) => stack + (outcome.paid.get(seat) ?? 0))).toEqual(expected)
})

// The first record raises to 150 where 200 is the least, the second stops while the big blind may
// still act, and the third has all its acts but no board to decide it.
it('refuses a record that the rules contradict', () => {
  expect(() => replayHand(record([1000, 1000], '0 raise 150, 1 fold'))).toThrow('Ставка может быть от 200')
  expect(() => replayHand(record([1000, 1000], '0 call'))).toThrow('ends before seat 1')
  expect(() => replayHand(record([1000, 1000], '0 allin, 1 call', { board: [] }))).toThrow('lacks cards')
})

it('shows hands from the last aggressor on, and none that was not called', () => {
  const stacks = [1000, 1000, 1000]
  // Seat 2 bets on the flop, so that the checks below can tell the aggressor of the last street
  // from one of an earlier street.
  const limped = '0 call, 1 call, 2 check, 1 check, 2 bet 100, 0 call, 1 call'
  const after = (acts: string) => showdownOf(replayHand(record(stacks, acts)).hand)
  const checked = '1 check, 2 check, 0 check'
  // Nobody bets on the river, so the first seat left of the button begins, although seat 2 has bet
  // before.
  expect(after(`${limped}, ${checked}, ${checked}`)).toEqual({ seats: [1, 2, 0], isAtOnce: false })
  // A bet on the river puts seat 2 first; seat 1 has folded and isn't shown.
  expect(after(`${limped}, ${checked}, 1 check, 2 bet 100, 0 call, 1 fold`).seats).toEqual([2, 0])
  expect(after(`${limped}, ${checked}, 1 check, 2 bet 100, 0 fold, 1 fold`).seats).toEqual([])
  expect(after('0 allin, 1 call, 2 fold').isAtOnce).toBe(true)
})
