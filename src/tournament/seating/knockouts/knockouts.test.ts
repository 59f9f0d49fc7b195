/*
 * Checks who can be named as the knocker, and when the question is asked at all, on one small
 * field of a loser, two players in play and one already out.
 */
import { expect, it } from 'vitest'
import { makeEntry } from '../seats/fixtures.ts'
import { asksForKnocker, getPossibleKnockers } from './knockouts.ts'

const knockout = { id: 'cup', tournament_format: 'knockout', knockout_bounty: 50 }
const freezeout = { id: 'cup', tournament_format: 'freezeout', knockout_bounty: null }
const target = { id: 'head', player_id: 'loser', bounty_rps: 30, is_active: true }

it('asks who did it only when a bounty hangs on it and somebody can have done it', () => {
  const loser = makeEntry('loser')
  const others = [makeEntry('Яна'), makeEntry('Анна'), makeEntry('out', { status: 'eliminated' })]
  const everybody = [loser, ...others]
  expect(getPossibleKnockers(everybody, 'loser').map((entry) => entry.id)).toEqual(['Анна', 'Яна'])
  const gone = makeEntry('Вера', { status: 'eliminated', eliminated_at: '2026-03-01T18:09:00Z' })
  // Вера went out at 18:09, after the 18:05 in question, so she could still have done it and is
  // listed among those in play.
  const since = getPossibleKnockers([...everybody, gone], 'loser', '2026-03-01T18:05:00Z')
  expect(since.map((entry) => entry.id)).toEqual(['Анна', 'Вера', 'Яна'])
  expect(asksForKnocker(knockout, everybody, loser)).toBe(true)
  expect(asksForKnocker(freezeout, everybody, loser)).toBe(false)
  // The same freezeout does ask once an active price stands on the loser's `player_id`.
  expect(asksForKnocker(freezeout, everybody, loser, [target])).toBe(true)
  expect(asksForKnocker(knockout, [loser], loser)).toBe(false)
  expect(asksForKnocker(knockout, everybody, { ...loser, status: 'eliminated' })).toBe(false)
})
