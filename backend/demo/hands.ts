import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { DECK_SIZE, toCode } from '../../src/poker/cards/codes.ts'
import { categoryOf, evaluate } from '../../src/poker/cards/evaluate.ts'
import { HAND_NAMES_RU } from '../../src/poker/cards/names.ts'
import { type Random, shuffled } from '../../src/tournament/seating/chance.ts'
import { seededRandom } from '../../src/tournament/seating/fixtures.ts'
import { firstPositions, nextPositions, type Positions } from '../game-server/rules/blinds.ts'
import { act, dealHand, type Hand, runOut, settle } from '../game-server/rules/hand.ts'
import { minutesAfter, moscowTime } from './calendar.ts'
import { playerId } from './people.ts'
import { chooseAct, type PlayingStyle } from './playing-style.ts'
import { idOf } from './rows.ts'

export const MAIN_TABLE = 'Главный стол'
const BLINDS = { smallBlindAmount: 10, bigBlindAmount: 20 }
const BUY_IN = 2000

/** In how many evenings the hands were played, the last one yesterday, and how fast. */
const EVENINGS = 8
const HANDS = 400
const HAND_MINUTES = 1.5

interface Regular extends PlayingStyle {
  name: string
  /** Between which hands he sat at the table. */
  from: number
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

type Action = Pick<TablesInsert<'poker_actions'>, 'seat_number' | 'phase' | 'action_type' | 'amount'>

/** Lets everybody act until nothing is left to decide. */
function play(dealt: Hand, random: Random) {
  const actions: Action[] = []
  let hand = dealt
  while (hand.turn !== null) {
    const seat = hand.turn
    const chosen = chooseAct(hand, seat, REGULARS[seat] as Regular, random)
    const next = act(hand, seat, chosen)
    if (typeof next === 'string') throw new Error(next)
    const putIn = (hand: Hand) => hand.seats.find((player) => player.seat === seat)
    const paid = (putIn(next)?.total ?? 0) - (putIn(hand)?.total ?? 0)
    actions.push({
      seat_number: seat,
      phase: hand.phase,
      action_type: chosen.kind === 'allin' ? 'all-in' : chosen.kind,
      amount: (putIn(hand)?.bet ?? 0) + paid,
    })
    hand = next
  }
  return { hand: runOut(hand), actions }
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
    const seats = REGULARS.flatMap(({ from, to }, seat) => (number >= from && number < to ? [seat] : []))
    positions = positions ? nextPositions(positions, seats) : firstPositions(0, seats)
    const players = seats.map((seat) => {
      const left = stacks.get(seat) ?? 0
      return { seat, stack: left < BUY_IN / 4 ? BUY_IN : left }
    })
    const deck = shuffled(
      Array.from({ length: DECK_SIZE }, (_, card) => card),
      random,
    )
    const { hand, actions } = play(dealHand({ ...positions, ...BLINDS, players, deck }), random)
    const { paid, won, pots, isUncontested } = settle(hand)
    const isShown = ({ isFolded }: { isFolded: boolean }) => !isUncontested && !isFolded
    const nameOf = (cards: readonly number[]) =>
      HAND_NAMES_RU[categoryOf(evaluate([...cards, ...hand.board]))] ?? null

    const perEvening = HANDS / EVENINGS
    const evening = Math.floor(number / perEvening)
    const start = minutesAfter(
      moscowTime(now, -1 - 2 * (EVENINGS - 1 - evening), '20:00'),
      (number % perEvening) * HAND_MINUTES,
    )
    const end = minutesAfter(start, 1).toISOString()
    const hand_id = idOf('hand', String(number))
    poker_hands.push({
      id: hand_id,
      table_id: idOf('table', MAIN_TABLE),
      phase: 'complete',
      pot: pots.reduce((sum, { amount }) => sum + amount, 0),
      community_cards: hand.board.map(toCode),
      dealer_seat: positions.button,
      small_blind_seat: positions.smallBlind,
      big_blind_seat: positions.bigBlind,
      winners: [...(won[0] ?? [])].map(([seat, amount]) => ({
        playerId: playerId(REGULARS[seat]?.name ?? ''),
        playerName: REGULARS[seat]?.name ?? '',
        seatNumber: seat,
        amount,
      })),
      started_at: start.toISOString(),
      completed_at: end,
      created_at: start.toISOString(),
    })
    for (const player of hand.seats) {
      const { seat, stack, total, cards, isFolded } = player
      const left = stack + (paid.get(seat) ?? 0)
      stacks.set(seat, left)
      poker_hand_players.push({
        hand_id,
        player_id: playerId(REGULARS[seat]?.name ?? ''),
        seat_number: seat,
        stack_start: stack + total,
        stack_end: left,
        hole_cards: cards.map(toCode),
        bet_amount: total,
        is_folded: isFolded,
        is_all_in: !isFolded && !stack,
        is_shown: isShown(player),
        hand_rank: isShown(player) ? nameOf(cards) : null,
        won_amount: won[0]?.get(seat) ?? 0,
        created_at: end,
      })
    }
    poker_actions.push(
      ...actions.map((action, index) => ({
        ...action,
        hand_id,
        player_id: playerId(REGULARS[action.seat_number]?.name ?? ''),
        action_order: index + 1,
        created_at: end,
      })),
    )
  }
  return { poker_hands, poker_hand_players, poker_actions }
}
