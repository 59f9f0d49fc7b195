/*
 * Checks filtering, grouping, days and totals on four tournaments, mostly by joining the ids that
 * remain into one string, so that both the choice and the order are compared.
 */
import { expect, test } from 'vitest'
import { countEntrants, dayOf, filterTournaments, formatsOf, groupByState } from './filters.ts'

/**
 * Ids before 'c' belong to club 'one', the rest to none. Start times carry no zone and are read as
 * local, so the expected days hold on any machine.
 */
const tournament = (id: string, status: string, tournament_format: string | null, start_time: string) => ({
  id,
  name: `Турнир ${id}`,
  clan_id: id < 'c' ? 'one' : null,
  status,
  tournament_format,
  start_time,
  counts: { entries: 10 },
})
const list = [
  tournament('a', 'running', 'knockout', '2026-12-30T19:00'),
  tournament('b', 'paused', 'freezeout', '2026-12-30T20:00'),
  tournament('c', 'registration', 'freezeout', '2026-12-31T00:30'),
  tournament('d', 'scheduled', null, '2026-12-31T19:00'),
]
const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).join('')

test('a schedule is narrowed to one’s own tournaments and to a format, and falls into what runs, opens and comes', () => {
  const own = new Set(['b', 'd'])
  expect(ids(filterTournaments(list, { isMine: true, format: null }, own))).toBe('bd')
  expect(ids(filterTournaments(list, { isMine: true, format: 'freezeout' }, own))).toBe('b')
  // The club leaves a and b, and the name then leaves b, whatever the case of its letters.
  expect(
    ids(filterTournaments(list, { isMine: false, format: null, clubId: 'one', sought: 'турнир B' }, own)),
  ).toBe('b')
  expect(formatsOf(list)).toEqual(['knockout', 'freezeout'])
  expect(groupByState(list).map(({ rows }) => ids(rows))).toEqual(['ab', 'c', 'd'])
  // Only d is left here, and groups without rows are dropped.
  expect(groupByState(list.slice(3)).map(({ title }) => title)).toEqual(['Запланированные'])
  expect(list.map(dayOf)).toEqual(['2026-12-30', '2026-12-30', '2026-12-31', '2026-12-31'])
  expect(countEntrants(list)).toBe(40)
})
