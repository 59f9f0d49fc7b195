/*
 * Runs one overdue tournament through small changes and checks the first of the two texts, or that
 * there is no delay to explain.
 */
import { expect, it } from 'vitest'
import { findStartDelay } from './facts.ts'

const NOW = Date.parse('2030-01-01T12:00:00Z')
/**
 * Planned a minute before NOW with 2 of 6 players, so unchanged it lacks 4.
 */
const DUE = {
  status: 'registration',
  auto_start: true,
  scheduled_start_at: '2030-01-01T11:59:00Z',
  started_at: null,
  latest_start: '2030-01-01T12:59:00Z',
  buy_in: 100,
  min_players: 6,
  entry_count: 2,
} as const

// A minimum of 0 still means two players, so one entry lacks one more.
it.each([
  ['Нужно ещё 4 игрока', {}],
  ['Нужен ещё 1 игрок', { entry_count: 5 }],
  ['Состав набран', { entry_count: 6 }],
  ['Нужен ещё 1 игрок', { min_players: 0, entry_count: 1 }],
  ['Нужно ещё 4 игрока', { scheduled_start_at: null }],
  [undefined, { scheduled_start_at: null, auto_start: false }],
  [undefined, { scheduled_start_at: '2030-01-01T12:01:00Z' }],
  [undefined, { status: 'running' as const }],
  ['Турнир не состоялся', { status: 'cancelled' as const }],
  [undefined, { status: 'cancelled' as const, started_at: '2030-01-01T11:59:00Z' }],
])('says «%s» of a tournament that is due, but for %j', (wait, change) => {
  expect(findStartDelay({ ...DUE, ...change }, NOW)?.[0]).toBe(wait)
})
