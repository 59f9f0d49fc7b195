/*
 * Starts from a tournament whose move is told and changes one or two things at a time, to show
 * which condition silences the news.
 */
import { expect, it } from 'vitest'
import { isMoveTold } from './moved-start.ts'

it('foresees whether players hear of a moved start: by what they have read, not by what was stored last', () => {
  const read = {
    clan_id: 'club',
    status: 'scheduled',
    is_published: true,
    is_archived: false,
    registration_open: false,
    announced_at: '2026-03-01T12:00:00Z',
    announced_start: '2026-03-05T16:00:00Z',
  }
  const isTold = (
    changes: Partial<typeof read> = {},
    start = '2026-03-05T17:00:00Z',
    now = '2026-03-05T15:00:00Z',
  ) => isMoveTold({ ...read, ...changes }, start, Date.parse(now))
  // Exactly an hour from the announced 16:00 is enough.
  expect(isTold()).toBe(true)
  expect(isTold({}, '2026-03-05T16:30:00Z')).toBe(false)
  // The start differs by an hour, but lies 3.5 hours back; the limit is three.
  expect(isTold({}, '2026-03-05T15:00:00Z', '2026-03-05T18:30:00Z')).toBe(false)
  expect(isTold({ status: 'registration' })).toBe(false)
  expect(isTold({ status: 'registration', registration_open: true })).toBe(true)
  expect(isTold({ is_published: false })).toBe(false)
  // Open registration doesn't help once play has begun.
  expect(isTold({ status: 'running', registration_open: true })).toBe(false)
})
