/*
 * These tests pin down how sortClubs orders clubs and how summarise adds them up, on three clubs
 * listed by falling rating.
 */
import { expect, test } from 'vitest'
import { sortClubs, summarise } from './catalogue.ts'

const club = (name: string, total_rating: number, members: number, active: number) => ({
  name,
  total_rating,
  members,
  active,
})

/**
 * The input order matters: А and В tie on members, Б and В on tournaments, and a stable sort keeps
 * each pair in rating order.
 */
const clubs = [club('А', 900, 10, 0), club('Б', 500, 40, 3), club('В', 101, 10, 3)]

test.each([
  ['rating', 'АБВ'],
  ['members', 'БАВ'],
  ['tournaments', 'БВА'],
] as const)('clubs by %s: the largest first, equal ones by their rating', (order, names) => {
  expect(
    sortClubs(clubs, order)
      .map(({ name }) => name)
      .join(''),
  ).toBe(names)
})

test('all clubs together', () => {
  // Ratings are averaged, not summed: 1501 / 3 = 500.33, rounded to 500.
  expect(summarise(clubs)).toEqual({ clubs: 3, players: 60, tournaments: 6, rating: 500 })
  expect(summarise([])).toEqual({ clubs: 0, players: 0, tournaments: 0, rating: 0 })
})
