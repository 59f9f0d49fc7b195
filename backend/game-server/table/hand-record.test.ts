/*
 * Plays an all-in on two boards through replayHand and checks that resultOf names each winner's
 * hand by the board he took, aces on the first and kings on the second.
 */
import { expect, it } from 'vitest'
import { fromCode } from '../../../src/poker/cards/codes.ts'
import type { SeatRecord } from '../records.ts'
import { replayHand } from '../rules/replay.ts'
import { resultOf } from './hand-record.ts'

const read = (codes: string) => codes.split(' ').flatMap((code) => fromCode(code) ?? [])

it('names a hand by the board that it has won', () => {
  const people = ['Ah Ad', 'Kh Kd'].map((cards, seat) => ({ seat, stack: 100, cards: read(cards) }))
  const { hand, outcome } = replayHand({
    button: 0,
    smallBlind: 0,
    bigBlind: 1,
    smallBlindAmount: 5,
    bigBlindAmount: 10,
    players: people,
    board: read('3c 4s 8h 9d Js'),
    secondBoard: read('Ks 5s 5d Qc Th'),
    acts: [
      { seat: 0, kind: 'allin' },
      { seat: 1, kind: 'call' },
    ],
  })
  // The cast holds because resultOf reads nothing of a seat but its number, player and name.
  const seats = people.map(({ seat }) => ({ seat, playerId: String(seat), name: '' })) as SeatRecord[]
  const { winners, showdownPlayers } = resultOf({ seats, final: hand, outcome })
  expect(winners.map(({ amount, handName }) => [amount, handName])).toEqual([
    [100, 'Пара'],
    [100, 'Фулл-хаус'],
  ])
  // Seat 0 is falsy, so this finds seat 1, whose kings fill up only on the second board.
  expect(showdownPlayers.find(({ seatNumber }) => seatNumber)?.bestCards?.sort()).toEqual(
    ['Kh', 'Kd', 'Ks', '5s', '5d'].sort(),
  )
})
