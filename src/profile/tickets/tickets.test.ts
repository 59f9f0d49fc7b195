/*
 * Checks how a ticket's state follows from its status, entries and expiry, and that only active
 * tickets are counted.
 */
import { expect, it } from 'vitest'
import { countTicketEntries, getTicketState } from './tickets.ts'

const NOW = Date.parse('2030-01-02T12:00:00Z')
/**
 * Active, with two entries and a day left at NOW; each case overrides some of these fields.
 */
const ticket = { status: 'active', entry_count: 2, expires_at: '2030-01-03T12:00:00Z' as string | null }

it.each([
  ['active', {}],
  ['active', { expires_at: null }],
  ['expired', { expires_at: '2030-01-01T12:00:00Z' }],
  ['expired', { status: 'expired' }],
  ['used', { status: 'used', entry_count: 0, expires_at: '2030-01-01T12:00:00Z' }],
  ['used', { entry_count: 0 }],
])('is %s: %o', (state, change) => {
  expect(getTicketState({ ...ticket, ...change }, NOW)).toBe(state)
  // The unchanged ticket always adds 2, so the sum is 4 when the changed one is active too, and
  // otherwise 2.
  expect(countTicketEntries([ticket, { ...ticket, ...change }], NOW)).toBe(state === 'active' ? 4 : 2)
})
