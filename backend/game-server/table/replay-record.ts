/*
 * Rebuilds the input of replayHand from a stored hand and adds up what each seat holds afterwards.
 * Posts are matched to players by seat number, and a missing number counts as 0. The rake goes in
 * as an amount: a stored 40 becomes 100 percent with a cap of 40, so that the cap decides.
 */
import { type Card, fromCode } from '../../../src/poker/cards/codes.ts'
import type { HandRecord } from '../records.ts'
import type { Act } from '../rules/hand.ts'
import { replayHand } from '../rules/replay.ts'

/**
 * A null list becomes an empty one, and codes that fromCode doesn't know are dropped, so the
 * result can be shorter than the input.
 */
const cardsOf = (codes: readonly string[] | null | undefined) =>
  (codes ?? []).flatMap((code): Card[] => {
    const card = fromCode(code)
    return card === undefined ? [] : [card]
  })

/** Plays a stored hand again and answers the stacks that it ends with, in the order of its players. */
export function replayRecord(hand: HandRecord): number[] {
  const { posts, ...setup } = hand.setup
  const played = replayHand({
    ...setup,
    button: hand.dealer_seat ?? 0,
    smallBlind: hand.small_blind_seat ?? 0,
    bigBlind: hand.big_blind_seat ?? 0,
    smallBlindAmount: hand.small_blind ?? 0,
    bigBlindAmount: hand.big_blind ?? 0,
    ante: hand.ante ?? 0,
    players: hand.players.map(({ seat_number = 0, stack_start = 0, hole_cards }) => {
      const post = posts.find(({ seat }) => seat === seat_number)
      return { seat: seat_number, stack: stack_start, cards: cardsOf(hole_cards), ...(post && { post }) }
    }),
    board: cardsOf(hand.community_cards),
    secondBoard: hand.second_board ? cardsOf(hand.second_board) : null,
    acts: hand.actions.map(({ seat_number = 0, action_type, amount }) => {
      const kind = action_type === 'all-in' ? 'allin' : action_type
      return { seat: seat_number, kind, amount: amount ?? 0 } as Act & { seat: number }
    }),
    rake: { percent: hand.rake ? 100 : 0, cap: hand.rake ?? 0 },
  })
  // A seat without an entry in paid gets nothing on top of its stack.
  return played.hand.seats.map(({ seat, stack }) => stack + (played.outcome.paid.get(seat) ?? 0))
}
