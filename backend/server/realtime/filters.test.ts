/*
 * Runs feed filters through parsing and matching together: a well-formed text is applied to one
 * fixed row, a malformed one must give null.
 */
import { expect, it } from 'vitest'
import { parseFilter, passes } from './filters.ts'

const row = { id: 'b7', level: 9, is_break: false, ended_at: null, at: '2026-01-05T18:00:00+00:00' }

it.each([
  ['id=eq.b7', true],
  ['id=neq.b7', false],
  ['id=in.(a1,b7)', true],
  ['id=in.()', false],
  ['level=gt.10', false],
  ['level=lte.9', true],
  ['is_break=eq.false', true],
  ['ended_at=neq.now', false],
  ['at=eq.2026-01-05T21:00:00+03:00', true],
  ['at=lt.2026-01-05T20:00:00+03:00', false],
])('%s', (text, expected) => {
  const filter = parseFilter(text)
  // A text that fails to parse gives null here, not false, so it cannot pass for a mismatch.
  expect(filter && passes(filter, row)).toBe(expected)
})

it.each(['level', 'level=9', 'level=like.9', 'level=in.9', 'level=constructor.9'])(
  '%s is no filter',
  (text) => {
    expect(parseFilter(text)).toBeNull()
  },
)
