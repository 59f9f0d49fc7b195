/*
 * Flattens a recorded hand into the view of one player, and writes lists of such summaries as text
 * or JSON. `summariseHand` fills the record, which the list of hands draws and both writers in
 * `FORMATS` take.
 */
import type { HandHistoryItem } from '../../hands/hand-record.ts'
import { buildHandHistoryRow } from '../../hands/hand-results.ts'
import { GONE_TABLE } from '../queries.ts'

/** One hand of a player, as it is listed and saved. */
export interface PlayerHandSummary {
  /**
   * The field names are also the keys in the saved JSON, so renaming one changes that format.
   */
  id: string
  hand_number: number
  table_name: string
  small_blind: number
  big_blind: number
  created_at: string
  /** What the hand has brought or cost him. */
  won_amount: number
  /**
   * Null instead of an empty list, because an empty array is truthy and would still draw a row of
   * cards.
   */
  hole_cards: readonly string[] | null
}

export function summariseHand(hand: HandHistoryItem, playerId: string): PlayerHandSummary {
  const { gain, myCards } = buildHandHistoryRow(hand, playerId)
  return {
    id: hand.id,
    hand_number: hand.handNumber,
    table_name: hand.tableName ?? GONE_TABLE,
    small_blind: hand.smallBlind ?? 0,
    big_blind: hand.bigBlind ?? 0,
    created_at: hand.startedAt,
    won_amount: gain,
    hole_cards: myCards.length ? myCards : null,
  }
}

/** The ways in which hands are saved. */
export const FORMATS = {
  text: {
    extension: 'txt',
    type: 'text/plain',
    // A loss keeps its minus after "Won:", as in "Hand #7 | Main | 1/2 | Won: -40". Time and cards
    // are left out.
    write: (hands: readonly PlayerHandSummary[]) =>
      hands
        .map(
          (hand) =>
            `Hand #${hand.hand_number} | ${hand.table_name} | ${hand.small_blind}/${hand.big_blind} | Won: ${hand.won_amount}`,
        )
        .join('\n'),
  },
  json: {
    extension: 'json',
    type: 'application/json',
    // Saves every field, indented by two spaces.
    write: (hands: readonly PlayerHandSummary[]) => JSON.stringify(hands, null, 2),
  },
}
