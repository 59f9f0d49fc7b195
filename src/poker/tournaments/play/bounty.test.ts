/*
 * Checks how much a knockout pays at once, and which knockout is picked when several happen
 * between two readings of the entries. The fixtures carry only the fields that findKnockout reads,
 * hence the casts to never.
 */
import { expect, it } from 'vitest'
import { findKnockout, paidFor } from './bounty.ts'

it('pays half of a progressive bounty at once', () => {
  // For 501 the progressive format keeps back floor(250.5) = 250 and pays 251, so the odd diamond
  // goes to the hunter now.
  expect([paidFor(501, 'pko'), paidFor(501, 'knockout')]).toEqual([251, 501])
})

const sits = (player_id: string, table_id: string) => ({
  player_id,
  table_id,
  status: 'playing',
  eliminated_by: null,
})
/**
 * An eliminated entry has lost its table, which is why the table must be looked up in the earlier
 * reading.
 */
const out = (player_id: string, eliminated_by: string | null) => ({
  player_id,
  table_id: null,
  status: 'eliminated',
  eliminated_by,
})

it('tells of knockouts at this table once, what concerns the player first', () => {
  const before = [sits('a', 'T1'), sits('b', 'T1'), sits('c', 'T1'), sits('d', 'T2')]
  const after = [out('a', 'me'), out('b', 'c'), sits('c', 'T1'), out('d', 'e')]
  const find = (from: typeof before, to: typeof after, me: string) =>
    findKnockout(from as never, to as never, 'T1', me)?.['player_id' as never]
  // Player a was knocked out by 'me', which beats the later knockout of b.
  expect(find(before, after as never, 'me')).toBe('a')
  // Nobody here concerns 'somebody', so the last match wins. That is b, because d sat at T2.
  expect(find(before, after as never, 'somebody')).toBe('b')
  expect(find(before, after as never, 'b')).toBe('b')
  // With the same reading on both sides nobody is still seated at T1 in the earlier one, so the
  // knockout is not told again.
  expect(find(after as never, after as never, 'me')).toBeUndefined()
  // Whoever is left at the end was knocked out by nobody.
  expect(find(before, [out('c', null)], 'c')).toBeUndefined()
})
