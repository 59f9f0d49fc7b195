import { toCode } from '../../../src/poker/cards/codes.ts'
import type { ServerMessage, Snapshot } from '../../../src/poker/protocol.ts'
import { isComplete, openStreet } from '../rules/board.ts'
import { hasCardsToCome } from '../rules/hand.ts'
import { type Finished, resultOf, winnersOf } from './hand-record.ts'
import { chipsOf, type SeenHand } from './view.ts'

/** A message as one recipient gets it, who may see this much of the table; null where it isn't for him. */
export type Told = (state: Snapshot) => ServerMessage | null

/** A hand as it is seen from now on, and what everybody is told of it. */
export interface Moment {
  hand: SeenHand
  told: Told[]
}

/** A moment that comes a while after the one before. */
export interface Step extends Moment {
  afterMs: number
}

export const PRE_DEAL_MS = 250
export const DEAL_MS = 350
/** Between two streets of a hand in which nobody can act any more. */
const SUSPENSE_MS = 1300
const TURN_CARDS_MS = 500

/** How a hand that has been settled is shown: open cards, the rest of the board street by street, then who wins. */
export function showEnd(hand: SeenHand, finished: Finished): Step[] {
  const { final, outcome } = finished
  const result = resultOf(finished)
  const shown = result.showdownPlayers.map(({ seatNumber }) => seatNumber)
  const steps: Step[] = []
  let open: SeenHand = { ...hand, shown }
  if (hasCardsToCome(hand.played)) {
    const players = result.showdownPlayers.map(({ playerId, name, seatNumber, holeCards }) => ({
      playerId,
      name,
      seatNumber,
      holeCards,
      isAllIn: hand.played.seats.some((one) => one.seat === seatNumber && !chipsOf(hand, one).stack),
    }))
    steps.push({
      afterMs: TURN_CARDS_MS,
      hand: open,
      told: [() => ({ type: 'all_in_showdown', players, pot: result.pot })],
    })
    for (let board = hand.played; !isComplete(board); ) {
      board = openStreet(board)
      open = { ...open, played: board }
      const cards = board.board.map(toCode)
      const { phase } = board
      steps.push({
        afterMs: SUSPENSE_MS,
        hand: open,
        told: [
          () => ({ type: 'burn_card', phase, isAllInShowdown: true }),
          () => ({ type: 'community_cards', cards, pot: result.pot, isAllInShowdown: true }),
        ],
      })
    }
  }
  if (final.secondBoard && !outcome.isUncontested) {
    const boards = [final.board, final.secondBoard]
    const winners = boards.map((board, index) => winnersOf(finished, outcome.won[index] ?? [], board))
    open = { ...open, played: { ...open.played, secondBoard: final.secondBoard } }
    steps.push({
      afterMs: SUSPENSE_MS,
      hand: open,
      told: [
        () => ({ type: 'run_it_twice_boards', boards: boards.map((cards) => cards.map(toCode)), winners }),
      ],
    })
  }
  steps.push({
    afterMs: steps.length ? SUSPENSE_MS : TURN_CARDS_MS,
    hand: { ...open, played: final, paid: outcome.paid },
    told: [(state) => ({ type: 'hand_complete', data: result, state })],
  })
  return steps
}
