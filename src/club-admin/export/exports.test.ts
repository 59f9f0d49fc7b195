/*
 * Runs one tournament and three entries through all four export kinds and compares the rows as
 * joined text, so the order of the columns counts as well as the values. The same test covers the
 * ticket column, namesakes, an empty list and the file name.
 */
import { expect, it } from 'vitest'
import { EXPORTS, type Export, exportName } from './exports.ts'

/**
 * Re-entry can only be priced at 900 through rebuy_cost, as reentry_fee is 0; the add-on's 500
 * comes from additional_fee, as addon_cost is null.
 */
const TOURNAMENT = {
  name: 'Турбо',
  participation_fee: 1000,
  buy_in: null,
  reentry_fee: 0,
  rebuy_cost: 900,
  additional_fee: 500,
  addon_cost: null,
  starting_chips: 10_000,
  players_per_table: 8,
}

const entry = (name: string, given: object = {}) => ({
  player_id: name,
  status: 'playing',
  chips: 10_000,
  reentries: 0,
  additional_sets: 0,
  ticket_id: null,
  earlier_terms: {},
  seat_number: null,
  final_position: null,
  player: { name, elo_rating: 100 },
  ...given,
})

const ENTRIES = [
  entry('Борис', { seat_number: 9, chips: 15_000, reentries: 2, earlier_terms: { reentry_fee: [700] } }),
  entry('Анна', { seat_number: 1, additional_sets: 1 }),
  entry('Вера', { status: 'eliminated', seat_number: 2, final_position: 3, ticket_id: 'won online' }),
]

const write = (kind: Export['kind'], entries = ENTRIES, apart = new Map<string, string>()) =>
  EXPORTS.find((one) => one.kind === kind)
    ?.rows(TOURNAMENT, entries, apart)
    .map((row) => Object.values(row).join(' ').trim())

it('writes who has entered, who has finished, who sits where and what was paid', () => {
  expect(write('registrations')).toEqual([
    '1 Борис Активен 15000 2 0 Стол 2-1 100',
    '2 Анна Активен 10000 0 1 Стол 1-1 100',
    '3 Вера Выбыл 10000 0 0 Стол 1-2 100 да',
  ])
  expect(write('results')).toEqual(['3 Вера 0 0 100'])
  expect(write('results', ENTRIES, new Map([['Вера', 'рейтинг 300']]))).toEqual([
    '3 Вера 0 0 100 рейтинг 300',
  ])
  expect(write('seating')).toEqual(['1 1 Анна 10000 100', '2 1 Борис 15000 150'])
  // One of Борис's re-entries keeps its earlier price of 700, the other costs 900; with 2 × 1000
  // and 500 that makes 4100.
  expect(write('financial')).toEqual([
    'Регистрации 2 1000 2000',
    'Входы по билетам 1 0 0',
    'Re-entry 1 700 700',
    'Re-entry 1 900 900',
    'Add-on 1 500 500',
    'ИТОГО 4100',
  ])
  expect(write('financial', [])).toEqual([])
  const [row = {}] = EXPORTS[0]?.rows(TOURNAMENT, ENTRIES.slice(0, 2), new Map()) ?? []
  expect(row, 'without tickets').not.toHaveProperty('Билет')
  // This moment is 22:00 UTC on April 30, so the expected day holds where the process runs less
  // than two hours east of UTC.
  expect(exportName(TOURNAMENT, 'results', new Date('2026-05-01T01:00+03:00'))).toBe(
    'Турбо_results_2026-04-30',
  )
})
