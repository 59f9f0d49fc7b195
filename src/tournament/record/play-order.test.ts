/*
 * Covers the two questions lists ask of a tournament: where it stands among others, and whether it
 * is still to come. Both depend on status and start time together, so the cases pair the same
 * status with different times or flags.
 */
import { expect, it } from 'vitest'
import { comparePlay, isToCome } from './play-order.ts'

it('lists what is live, then the nearest, then the past with the latest first', () => {
  // The two forgotten ones belong to the past whatever their status: the paused one of 03-03 falls
  // between the completed and the finished one, and the scheduled one comes last.
  const tournaments = [
    { status: 'finished', start_time: '2026-02-01T18:00:00Z' },
    { status: 'scheduled', start_time: '2026-03-09T18:00:00Z' },
    { status: 'scheduled', start_time: '2026-01-20T18:00:00Z', is_forgotten: true },
    { status: 'paused', start_time: '2026-03-03T18:00:00Z', is_forgotten: true },
    { status: 'registration', start_time: '2026-03-05T16:00:00Z' },
    { status: 'completed', start_time: '2026-03-04T18:00:00Z' },
    { status: 'paused', start_time: '2026-03-04T15:00:00Z' },
    { status: 'running', start_time: '2026-03-05T15:00:00Z' },
  ]
  const sorted = tournaments.sort(comparePlay)
  expect(sorted.map(({ status, start_time }) => `${status} ${start_time.slice(5, 10)}`)).toEqual([
    'running 03-05',
    'paused 03-04',
    'registration 03-05',
    'scheduled 03-09',
    'completed 03-04',
    'paused 03-03',
    'finished 02-01',
    'scheduled 01-20',
  ])
})

it('calls the next tournament what is late and takes entries, and nothing that was played before its time', () => {
  const now = Date.parse('2026-03-05T18:00:00Z')
  // By default the start is an hour ahead, so the status alone decides.
  const isNext = (status: string, start_time = '2026-03-05T19:00:00Z', registration_open = false) =>
    isToCome({ status, start_time, registration_open }, now)
  expect(['registration', 'running', 'finished', 'cancelled'].filter((status) => isNext(status))).toEqual([
    'registration',
  ])
  // Ten minutes late with registration closed: there is no grace, and the start must lie after
  // now.
  expect(isNext('registration', '2026-03-05T17:50:00Z')).toBe(false)
  expect(isNext('registration', '2026-03-05T17:50:00Z', true)).toBe(true)
  // Open registration gives one hour, back to 17:00; 16:50 is past it.
  expect(isNext('registration', '2026-03-05T16:50:00Z', true)).toBe(false)
  // Published at once, it takes entries without a word about registration.
  expect(isNext('scheduled', '2026-03-05T17:50:00Z')).toBe(true)
})
