/*
 * Checks the spending list and the activity list of a tournament on hand-made entries. One factory
 * builds the entries and one set of fees prices them, so the expected amounts follow from the
 * re-entries, add-ons and tickets that a case sets.
 */
import { expect, it } from 'vitest'
import { type FinanceRegistration, listActivity, listSpends } from './tournament-finance.ts'

const FEES = { participation_fee: 1000, reentry_fee: 500, additional_fee: 300 }

/**
 * Without changes this is a paid entry still in play, worth 1000 under these fees; a case names
 * just what differs.
 */
const entry = (name: string, changes: Partial<FinanceRegistration> = {}): FinanceRegistration => ({
  id: name,
  player_id: `${name}-0000-0000`,
  player: { id: name, name, avatar_url: null },
  status: 'playing',
  final_position: null,
  reentries: 0,
  additional_sets: 0,
  ticket_id: null,
  earlier_terms: null,
  created_at: '2025-01-15T18:00:00Z',
  eliminated_at: null,
  ...changes,
})

it('lists who has spent the most first, and keeps the order of equals', () => {
  const entries = [
    entry('Ада'),
    entry('Гость', { ticket_id: 'won online' }),
    entry('Ян', { reentries: 2, additional_sets: 1 }),
    entry('Ева', { player: null }),
  ]
  // Ян pays 1000 + 2 × 500 + 300 = 2300, and a ticket makes the entry free. Ада and Ева tie at
  // 1000 and stay in input order because the sort is stable. Ева has no player record, so her name
  // is built from the first eight characters of `player_id`.
  expect(listSpends(FEES, entries).map(({ nickname, totalSpent }) => [nickname, totalSpent])).toEqual([
    ['Ян', 2300],
    ['Ада', 1000],
    ['Player Ева-0000', 1000],
    ['Гость', 0],
  ])
})

it('tells what happened, the latest first', () => {
  const out = { status: 'eliminated', final_position: 7, eliminated_at: '2025-01-15T21:00:00Z' }
  const entries = [
    entry('Ян', { reentries: 2, additional_sets: 1, ...out }),
    // He is back in the game.
    entry('Ада', { created_at: '2025-01-15T17:00:00Z', eliminated_at: out.eliminated_at }),
  ]
  // The exit at 21:00 leads, then come the purchases of 18:00 in the order they were built, then
  // the entry of 17:00. Ада has an `eliminated_at` but is playing, so no exit is listed for her.
  expect(listActivity(FEES, entries).map(({ description, amount }) => [description, amount])).toEqual([
    ['Выбыл #7', 0],
    ['Первый вход', 1000],
    ['Реентри 1', 500],
    ['Реентри 2', 500],
    ['Аддон 1', 300],
    ['Первый вход', 1000],
  ])
})

it('lists no more than fifty events', () => {
  // Thirty players with an entry and one re-entry each make 60 events, ten more than the list
  // holds.
  const field = Array.from({ length: 30 }, (_, index) => entry(`Игрок ${index}`, { reentries: 1 }))
  expect(listActivity(FEES, field)).toHaveLength(50)
})
