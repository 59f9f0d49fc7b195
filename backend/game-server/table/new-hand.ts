import { type Card, DECK_SIZE } from '../../../src/poker/cards/codes.ts'
import type { TableRecord } from '../records.ts'
import { dealHand, type Hand } from '../rules/hand.ts'
import { setUp, type Wishes } from './dealing.ts'
import type { SeenHand } from './view.ts'

/** Every order of the cards is as likely as any other, and stands before the first one is dealt. */
function shuffle(draw: (below: number) => number): Card[] {
  const deck = Array.from({ length: DECK_SIZE }, (_, card) => card)
  for (let index = DECK_SIZE - 1; index > 0; index--) {
    const other = draw(index + 1)
    ;[deck[index], deck[other]] = [deck[other] as Card, deck[index] as Card]
  }
  return deck
}

/** The next hand as it is first seen, and as it begins: a bomb pot does so on the flop. */
export function newHand(id: string, record: TableRecord, wishes: Wishes): [SeenHand, Hand] {
  const setup = setUp(record, wishes)
  const dealt = dealHand({ ...setup, deck: shuffle(wishes.draw) })
  const seen: SeenHand = {
    id,
    sitters: new Map(record.seats.map(({ seat, playerId }) => [seat, playerId])),
    setup,
    acts: [],
    played: { ...dealt, phase: 'preflop', board: [], secondBoard: null },
    shown: null,
    paid: null,
  }
  return [seen, dealt]
}
