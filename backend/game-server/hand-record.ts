/*
 * Turns the final state of a hand and its outcome into two forms: the result that players are
 * told, and the record that the database keeps. The record takes its winners, board and pot from
 * the result, so both tell the same story. Money follows two separate figures: what was won, and
 * what was paid out, which also moves the stacks.
 */
import type { Tables } from '../../src/core/backend/database.types.ts'
import { type Card, toCode } from '../../src/poker/cards/codes.ts'
import { bestFive, categoryOf, evaluate } from '../../src/poker/cards/evaluate.ts'
import { HAND_NAMES_RU } from '../../src/poker/cards/names.ts'
import type { HandResult } from '../../src/poker/protocol.ts'
import type { HandRecord, SeatRecord, TableRecord } from './records.ts'
import type { Hand, Outcome } from './rules/hand.ts'

/** What has been done in a hand, in its order. */
export type Deed = Pick<
  Tables<'poker_actions'>,
  'player_id' | 'seat_number' | 'phase' | 'action_type' | 'amount'
>

const nameOf = (cards: readonly Card[]) => HAND_NAMES_RU[categoryOf(evaluate(cards))] ?? ''

/** Cards that make a hand together with the board; nothing where the board is too short to name one. */
function handOf(cards: readonly Card[], board: readonly Card[]) {
  const all = [...cards, ...board]
  // Two cards and a flop make five and get a name. Before the flop there are only two, and the
  // empty object adds no members when it is spread.
  return all.length < 5 ? {} : { handName: nameOf(all), bestCards: bestFive(all).map(toCode) }
}

/** From all boards together. */
function sum(won: Outcome['won']): Map<number, number> {
  // A seat that wins 100 on the first board and 50 on the second appears once, with 150.
  const sums = new Map<number, number>()
  for (const [seat, amount] of won.flatMap((board) => [...board]))
    sums.set(seat, (sums.get(seat) ?? 0) + amount)
  return sums
}

/** What everybody gets to know of the end. What nobody has called goes back and counts as no win. */
export function resultOf(state: Hand, outcome: Outcome, seats: readonly SeatRecord[]): HandResult {
  const { pots, isUncontested, won } = outcome
  // When everybody else has folded no cards are shown, not even the winner's.
  const shown = isUncontested ? [] : state.seats.filter(({ isFolded }) => !isFolded)
  const personAt = (seat: number) => {
    // A seat missing from the record gets an empty id and name instead of failing.
    const { playerId = '', name = '' } = seats.find((one) => one.seat === seat) ?? {}
    return { playerId, name, seatNumber: seat }
  }
  return {
    winners: [...sum(won)].map(([seat, amount]) => {
      const { name: playerName, ...person } = personAt(seat)
      // Undefined for an uncontested win; the spread below then leaves out the hand's name and
      // best cards. Hands are named by the first board, even when there is a second.
      const cards = shown.find((one) => one.seat === seat)?.cards
      return { ...person, playerName, amount, ...(cards && handOf(cards, state.board)) }
    }),
    showdownPlayers: shown.map(({ seat, cards }) => ({
      ...personAt(seat),
      holeCards: cards.map(toCode),
      ...handOf(cards, state.board),
    })),
    communityCards: state.board.map(toCode),
    reason: isUncontested ? 'all_folded' : null,
    showdown: !isUncontested,
    pot: pots.reduce((sum, { amount }) => sum + amount, 0),
  }
}

/**
 * The seats' stacks must not yet contain the payout, because recordOf adds it itself.
 */
interface Finished {
  record: TableRecord
  state: Hand
  outcome: Outcome
  deeds: readonly Deed[]
}

/** As the database keeps it. */
export function recordOf({ record, state, outcome, deeds }: Finished): HandRecord {
  const { paid, pots, rake, isUncontested } = outcome
  const { winners, communityCards, pot } = resultOf(state, outcome, record.seats)
  return {
    pot,
    side_pots: pots.map(({ amount, seats, winners }) => ({
      amount,
      seats: [...seats],
      winners: [...winners],
    })),
    community_cards: communityCards,
    second_board: state.secondBoard?.map(toCode) ?? null,
    dealer_seat: state.button,
    small_blind_seat: state.smallBlind,
    big_blind_seat: state.bigBlind,
    small_blind: record.small_blind,
    big_blind: record.big_blind,
    ante: record.ante,
    rake,
    winners: winners as unknown as Tables<'poker_hands'>['winners'],
    players: state.seats.map(({ seat, stack, total, cards, isFolded }) => {
      // The stack here is what was left after betting. With 800 left, 200 put in and 500 paid, the
      // hand started at 1,000 and ended at 1,300. A seat is all in if it stayed in with nothing
      // left before the payout.
      const person = record.seats.find((one) => one.seat === seat)
      const isShown = !isUncontested && !isFolded
      return {
        player_id: person?.playerId,
        seat_number: seat,
        stack_start: stack + total,
        stack_end: stack + (paid.get(seat) ?? 0),
        hole_cards: cards.map(toCode),
        is_shown: isShown,
        bet_amount: total,
        is_folded: isFolded,
        is_all_in: !isFolded && !stack,
        hand_rank: isShown ? nameOf([...cards, ...state.board]) : null,
        won_amount: winners.find(({ seatNumber }) => seatNumber === seat)?.amount ?? 0,
      }
    }),
    actions: [...deeds],
    seats: record.seats.map(({ playerId, isOut, notes }) => ({
      player_id: playerId,
      status: isOut ? 'sitting_out' : 'active',
      notes,
    })),
  }
}
