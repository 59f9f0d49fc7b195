import type { Card } from '../../../src/poker/cards/codes.ts'
import {
  type Act,
  act,
  dealHand,
  type Hand,
  type HandSetup,
  hasCardsToCome,
  type Outcome,
  type Rake,
  settle,
} from './hand.ts'

/** A hand as it was played, without the cards that nobody has seen. */
export interface PlayedHand extends Omit<HandSetup, 'players' | 'deck'> {
  players: readonly (HandSetup['players'][number] & { cards: readonly Card[] })[]
  board: readonly Card[]
  secondBoard?: readonly Card[] | null
  acts: readonly (Act & { seat: number })[]
  rake?: Rake
}

/** Plays a recorded hand again. Throws where the rules don't allow what the record says. */
export function replayHand(record: PlayedHand): { hand: Hand; outcome: Outcome } {
  const { players, board, secondBoard = null, acts, rake, ...setup } = record
  // No card decides anything before the end, so any deck will do until then.
  const deck = new Array<Card>(52).fill(0)
  const played = acts.reduce(
    (hand, wanted, index) => {
      const next = act(hand, wanted.seat, wanted)
      if (typeof next === 'string') throw new Error(`Act ${index + 1} of seat ${wanted.seat}: ${next}`)
      return next
    },
    dealHand({ ...setup, players, deck }),
  )
  if (played.toAct !== null) throw new Error(`The record ends before seat ${played.toAct} has acted`)
  const seats = played.seats.map((player) => {
    const cards = players.find(({ seat }) => seat === player.seat)?.cards ?? []
    return { ...player, cards }
  })
  const hand = { ...played, seats, board, secondBoard }
  if (hasCardsToCome(hand)) throw new Error('The record lacks cards of the board')
  return { hand, outcome: settle(hand, rake) }
}
