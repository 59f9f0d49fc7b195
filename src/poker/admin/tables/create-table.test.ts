/*
 * Checks which fields checkTable refuses when one or two values of an otherwise valid form are
 * changed.
 */
import { expect, it } from 'vitest'
import { CREATE_TABLE_DEFAULTS, checkTable } from './create-table.ts'

it.each([
  [{}, ''],
  [{ name: '  ' }, 'name'],
  [{ small_blind: 0 }, 'small_blind'],
  [{ small_blind: 50 }, 'big_blind'],
  [{ small_blind: 20 }, ''],
  [{ min_buy_in: 2001 }, 'max_buy_in'],
  [{ max_buy_in: 100_000_001 }, 'max_buy_in'],
  [{ action_time_seconds: 4, time_bank_seconds: 601 }, 'action_time_seconds time_bank_seconds'],
  [{ rake_percent: 100.5 }, 'rake_percent'],
])('a table with %j is refused at: %s', (change, refused) => {
  // The name comes before the change, so a row shows only its own faults and the row with a blank
  // name can still override it.
  const errors = checkTable({ ...CREATE_TABLE_DEFAULTS, name: 'Стол NL200', ...change })
  expect(
    Object.entries(errors)
      .filter(([, error]) => error)
      .map(([field]) => field)
      .join(' '),
  ).toBe(refused)
})
