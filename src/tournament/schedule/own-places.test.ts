/*
 * Checks who may still give his place back and which entry leads a list, using entries reduced to
 * a status, a seat and the tournament's status.
 */
import { expect, it } from 'vitest'
import { canCancel, putPlayingFirst } from './own-places.ts'
import type { PlayerEntry } from './player-entries.ts'

/**
 * The cast hides the absent fields from the compiler; a function that reads others gets undefined.
 */
const entry = (status: string, inTournament: string, seat_number: number | null = null) =>
  ({ status, seat_number, tournament: { status: inTournament } }) as PlayerEntry

it.each([
  ['announced', entry('registered', 'registration'), true],
  ['seated before play begins', entry('confirmed', 'registration', 3), true],
  ['late, without a seat yet', entry('registered', 'running'), true],
  ['late, and seated', entry('confirmed', 'paused', 3), false],
  ['playing', entry('playing', 'running', 3), false],
  ['out', entry('eliminated', 'running'), false],
])('gives a place back: %s', (_, own, may) => {
  expect(canCancel(own)).toBe(may)
})

it('puts the seat first, also in a pause', () => {
  // `out` counts as playing too, since its tournament runs, but a seated entry is preferred. The
  // others keep their order.
  const [late, out, tomorrow] = [
    entry('registered', 'running'),
    entry('eliminated', 'running'),
    entry('registered', 'registration'),
  ]
  const seated = entry('playing', 'paused', 3)
  expect(putPlayingFirst([late, out, seated, tomorrow])).toEqual([seated, late, out, tomorrow])
  expect(putPlayingFirst([late, tomorrow])).toEqual([late, tomorrow])
})
