/*
 * Turns a settled hand into two shapes: the result that players are told and the record that is
 * stored. Both rest on resultOf, which adds up winnings through winnersOf and names hands through
 * handOf, while boardOf picks the board where there are two. recordOf takes winners, pot and shown
 * hands from that result, so that what is stored agrees with what is told. People, cards and
 * payments are matched by seat number, and no state is kept between calls.
 */
import type { Json, Tables } from '../../../src/core/backend/database.types.ts'
import { type Card, toCode } from '../../../src/poker/cards/codes.ts'
import { bestFive, categoryOf, evaluate } from '../../../src/poker/cards/evaluate.ts'
import { HAND_NAMES_RU } from '../../../src/poker/cards/names.ts'
import type { HandResult, Winner } from '../../../src/poker/protocol.ts'
import type { HandRecord, SeatRecord, SeatUpdate } from '../records.ts'
import type { Hand, HandSetup, Outcome } from '../rules/hand.ts'
import { showdownOf } from '../rules/showdown.ts'

/** What has been done in a hand, in its order. */
export type NotedAct = Pick<
  Tables<'poker_actions'>,
  'player_id' | 'seat_number' | 'phase' | 'action_type' | 'amount'
>

const nameOf = (cards: readonly Card[]) => HAND_NAMES_RU[categoryOf(evaluate(cards))] ?? ''

/** What a player's cards make of the board; nothing where it is too short to name. */
function handOf(cards: readonly Card[], board: readonly Card[]) {
  const all = [...cards, ...board]
  // Two hole cards and a flop are just enough; with fewer cards the empty object adds no fields
  // where it is spread.
  return all.length < 5 ? {} : { handName: nameOf(all), bestCards: bestFive(all).map(toCode) }
}

export interface Finished {
  seats: readonly SeatRecord[]
  final: Hand
  outcome: Outcome
}

/** Of two boards the one that somebody has won, by which his hand is named. */
function boardOf({ final, outcome }: Finished, seat: number): readonly Card[] {
  const [first, second] = outcome.won
  // The second board counts only for a seat that won nothing on the first and something on the
  // second. Whoever won on both, or on neither, is named by the first.
  return (!first?.get(seat) && second?.get(seat) && final.secondBoard) || final.board
}

/** Who has won how much with which hand: on one board, or on all of them together. */
export function winnersOf(
  finished: Finished,
  won: Iterable<readonly [seat: number, amount: number]>,
  board?: readonly Card[],
): Winner[] {
  const { seats, final, outcome } = finished
  const sums = new Map<number, number>()
  // A seat comes once for each board it has won on, so 50 from one and 50 from the other make a
  // single winner of 100.
  for (const [seat, amount] of won) sums.set(seat, (sums.get(seat) ?? 0) + amount)
  return [...sums].map(([seat, amount]) => {
    const { playerId = '', name: playerName = '' } = seats.find((one) => one.seat === seat) ?? {}
    // When everybody else has folded the cards stay out, so the winner's entry has neither a hand
    // name nor best cards.
    const cards = outcome.isUncontested ? undefined : final.seats.find((one) => one.seat === seat)?.cards
    return {
      playerId,
      playerName,
      seatNumber: seat,
      amount,
      ...(cards && handOf(cards, board ?? boardOf(finished, seat))),
    }
  })
}

/** What everybody gets to know of the end. */
export function resultOf(finished: Finished): HandResult {
  const { seats, final, outcome } = finished
  const { pots, isUncontested, won } = outcome
  return {
    winners: winnersOf(
      finished,
      won.flatMap((board) => [...board]),
    ),
    showdownPlayers: showdownOf(final).seats.map((number) => {
      const { playerId = '', name = '' } = seats.find(({ seat }) => seat === number) ?? {}
      const cards = final.seats.find(({ seat }) => seat === number)?.cards ?? []
      const holeCards = cards.map(toCode)
      return { playerId, name, seatNumber: number, holeCards, ...handOf(cards, boardOf(finished, number)) }
    }),
    communityCards: final.board.map(toCode),
    reason: isUncontested ? 'all_folded' : null,
    showdown: !isUncontested,
    pot: pots.reduce((sum, { amount }) => sum + amount, 0),
  }
}

export const updateOf = ({ playerId, isOut, notes }: SeatRecord): SeatUpdate => ({
  player_id: playerId,
  status: isOut ? 'sitting_out' : 'active',
  notes,
})

interface Played extends Finished {
  setup: Omit<HandSetup, 'deck'>
  acts: readonly NotedAct[]
}

/** As the database keeps it. */
export function recordOf({ setup, acts, ...finished }: Played): Omit<HandRecord, 'shown_ms'> {
  const { final, outcome, seats } = finished
  const { paid, pots, rake } = outcome
  const { winners, communityCards, pot, showdownPlayers } = resultOf(finished)
  const { bombPot, straddles, buttonAnte, bigBlindAnte } = setup
  // Only players who had something to post get an entry; the others are left out, not stored with
  // zeros.
  const posts = setup.players.flatMap(({ seat, post }) => (post ? { seat, ...post } : []))
  return {
    pot,
    side_pots: pots as unknown as Json,
    community_cards: communityCards,
    second_board: final.secondBoard?.map(toCode) ?? null,
    setup: { bombPot, straddles, buttonAnte, bigBlindAnte, posts },
    dealer_seat: final.button,
    small_blind_seat: final.smallBlind,
    big_blind_seat: final.bigBlind,
    small_blind: setup.smallBlindAmount,
    big_blind: setup.bigBlindAmount,
    ante: setup.ante,
    rake,
    winners: winners as unknown as Json,
    players: final.seats.map(({ seat, stack, total, cards, isFolded }) => {
      // Undefined for a seat that isn't in the showdown, which leaves its hand_rank null. The
      // final stack doesn't hold the winnings yet: a player who put in all of his 100 has stack 0
      // and total 100, so he started with 100, counts as all in, and ends with whatever he is
      // paid.
      const shown = showdownPlayers.find(({ seatNumber }) => seatNumber === seat)
      return {
        player_id: seats.find((one) => one.seat === seat)?.playerId,
        seat_number: seat,
        stack_start: stack + total,
        stack_end: stack + (paid.get(seat) ?? 0),
        hole_cards: cards.map(toCode),
        is_shown: !!shown,
        bet_amount: total,
        is_folded: isFolded,
        is_all_in: !isFolded && !stack,
        hand_rank: shown?.handName ?? null,
        won_amount: winners.find(({ seatNumber }) => seatNumber === seat)?.amount ?? 0,
      }
    }),
    actions: [...acts],
    seats: seats.map(updateOf),
  }
}
