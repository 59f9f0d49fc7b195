/*
 * Deals and plays 400 poker hands for the demo by the game server's own rules and turns them into
 * rows for the hands, their players and their acts. One seeded generator feeds both the shuffles
 * and the decisions, so the order of the draws shapes the result. Stacks and blind positions pass
 * from one hand to the next, which is why the hands have to be played in sequence. At the end
 * comes a hand that stopped on the turn, with no players or acts.
 */
import type { Json, TablesInsert } from '../../src/core/backend/database.types.ts'
import { DECK_SIZE } from '../../src/poker/cards/codes.ts'
import { type Random, shuffled } from '../../src/tournament/seating/seats/chance.ts'
import { seededRandom } from '../../src/tournament/seating/seats/fixtures.ts'
import type { SeatRecord } from '../game-server/records.ts'
import { firstPositions, nextPositions, type Positions } from '../game-server/rules/blinds.ts'
import { act, dealHand, type Hand, runOut, settle } from '../game-server/rules/hand.ts'
import { type NotedAct, recordOf } from '../game-server/table/hand-record.ts'
import { minutesAfter, moscowTime } from './calendar.ts'
import { playerId } from './people.ts'
import { chooseAct, type PlayingStyle } from './playing-style.ts'
import { idOf } from './rows.ts'

/**
 * The demo's cash table takes its id from this same name, which is how the hands below find their
 * table.
 */
export const MAIN_TABLE = 'Главный стол'
const BLINDS = { smallBlindAmount: 10, bigBlindAmount: 20, ante: 0 }
const BUY_IN = 2000

/** In how many evenings the hands were played, the last one yesterday, and how fast. */
const EVENINGS = 8
/**
 * That makes 50 hands an evening, the last of them starting 73.5 minutes after 20:00. An evening
 * has to stay under 90 minutes for the cut-off hand to come last.
 */
const HANDS = 400
const HAND_MINUTES = 1.5

interface Regular extends PlayingStyle {
  name: string
  /** Between which hands he sat at the table. */
  from: number
  /**
   * Exclusive: with 300 here, number 299 is the last hand he plays.
   */
  to: number
}

/** By their seats. Of some there is much to tell, of others hardly anything. */
const REGULARS: Regular[] = [
  { name: 'Барон', from: 0, to: 300, looseness: 0.24, aggression: 0.8 },
  { name: 'Павел Ривер', from: 280, to: 400, looseness: 0.3, aggression: 0.75 },
  { name: 'Лёха Тильт', from: 60, to: 360, looseness: 0.62, aggression: 0.2 },
  { name: 'Маша Туз', from: 100, to: 400, looseness: 0.4, aggression: 0.85 },
  { name: 'Профессор', from: 0, to: 120, looseness: 0.14, aggression: 0.6 },
  { name: 'Ника Оллин', from: 360, to: 400, looseness: 0.7, aggression: 1 },
  { name: 'Рита Блеф', from: 385, to: 400, looseness: 0.35, aggression: 0.5 },
  { name: 'Кузьмич', from: 0, to: 400, looseness: 0.45, aggression: 0.3 },
  { name: 'Костя Шторм', from: 0, to: 400, looseness: 0.22, aggression: 0.75 },
]

/** As the game server knows them. */
const SITTERS: SeatRecord[] = REGULARS.map(({ name }, seat) => ({
  seat,
  playerId: playerId(name),
  name,
  avatarUrl: null,
  isBot: false,
  stack: 0,
  isOut: false,
  notes: {},
}))

/** Lets everybody act until nothing is left to decide. */
function play(dealt: Hand, random: Random) {
  const acts: NotedAct[] = []
  let hand = dealt
  while (hand.toAct !== null) {
    const seat = hand.toAct
    const chosen = chooseAct(hand, seat, REGULARS[seat] as Regular, random)
    const next = act(hand, seat, chosen)
    // A string is the answer to an act that the rules refuse. Throwing stops the whole build, so
    // no hand is stored with a gap in its acts.
    if (typeof next === 'string') throw new Error(next)
    const find = (hand: Hand) => hand.seats.find((player) => player.seat === seat)
    // What the act cost him, taken from the growth of his total. Added to the bet he had before,
    // it gives the amount he has bet up to: with a big blind of 20 in front of him, a raise to 60
    // costs 40, and 60 is noted.
    const paid = (find(next)?.total ?? 0) - (find(hand)?.total ?? 0)
    acts.push({
      player_id: SITTERS[seat]?.playerId ?? '',
      seat_number: seat,
      phase: hand.phase,
      action_type: chosen.kind === 'allin' ? 'all-in' : chosen.kind,
      amount: (find(hand)?.bet ?? 0) + paid,
    })
    hand = next
  }
  return { final: runOut(hand), acts }
}

/** Hands that regulars have played at the main table, by the rules of the game server. */
export function handRows(now: Date) {
  const random = seededRandom(11)
  const poker_hands: TablesInsert<'poker_hands'>[] = []
  const poker_hand_players: TablesInsert<'poker_hand_players'>[] = []
  const poker_actions: TablesInsert<'poker_actions'>[] = []
  const stacks = new Map<number, number>()
  let positions: Positions | undefined

  for (let number = 0; number < HANDS; number++) {
    // The index in REGULARS is the seat number, so reordering that list moves people. Hand 300 is
    // played by seats 1, 2, 3, 7 and 8.
    const seats = REGULARS.flatMap(({ from, to }, seat) => (number >= from && number < to ? [seat] : []))
    positions = positions ? nextPositions(positions, seats) : firstPositions(0, seats)
    const players = seats.map((seat) => {
      const left = stacks.get(seat) ?? 0
      // A newcomer has nothing yet and starts with 2000. So does a regular who has fallen below
      // 500, while one with 500 or more plays on with what is left.
      return { seat, stack: left < BUY_IN / 4 ? BUY_IN : left }
    })
    const setup = { ...positions, ...BLINDS, players }
    const deck = shuffled(
      Array.from({ length: DECK_SIZE }, (_, card) => card),
      random,
    )
    const { final, acts } = play(dealHand({ ...setup, deck }), random)
    const outcome = settle(final)
    const played = { seats: SITTERS, final, outcome }
    const { players: hands, actions, seats: _, ...hand } = recordOf({ setup, acts, ...played })
    // The stacks of the final state lack the winnings, so these are added before the next hand
    // reads the map.
    for (const { seat, stack } of final.seats) stacks.set(seat, stack + (outcome.paid.get(seat) ?? 0))

    const perEvening = HANDS / EVENINGS
    // Evenings lie two days apart: hands 0 to 49 fall 15 days ago, hands 350 to 399 yesterday.
    const evening = Math.floor(number / perEvening)
    const start = minutesAfter(
      moscowTime(now, -1 - 2 * (EVENINGS - 1 - evening), '20:00'),
      (number % perEvening) * HAND_MINUTES,
    )
    const [started_at, created_at] = [start, minutesAfter(start, 1)].map((at) => at.toISOString())
    const hand_id = idOf('hand', String(number))
    poker_hands.push({
      ...hand,
      setup: hand.setup as unknown as Json,
      id: hand_id,
      table_id: idOf('table', MAIN_TABLE),
      phase: 'complete',
      started_at,
      completed_at: created_at,
      created_at: started_at,
    })
    for (const row of hands)
      poker_hand_players.push({ ...row, hand_id, created_at } as TablesInsert<'poker_hand_players'>)
    for (const [index, row] of actions.entries())
      poker_actions.push({
        ...row,
        hand_id,
        action_order: index + 1,
        created_at,
      } as TablesInsert<'poker_actions'>)
  }
  // The server that dealt it was cut off.
  const cutOff = minutesAfter(moscowTime(now, -1, '20:00'), 90).toISOString()
  poker_hands.push({
    id: idOf('hand', 'cut off'),
    table_id: idOf('table', MAIN_TABLE),
    phase: 'turn',
    pot: 480,
    started_at: cutOff,
    created_at: cutOff,
  })
  return { poker_hands, poker_hand_players, poker_actions }
}
