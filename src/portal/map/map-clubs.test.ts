/*
 * Runs a handful of clubs with uneven data through `toMapClub` and checks their colours, the list
 * of cities and the search.
 */
import { expect, test } from 'vitest'
import type { PublicClub } from '@/club/public-clubs.ts'
import { citiesOf, findClubs, toMapClub } from './map-clubs.ts'

/**
 * The cast allows entries with just the fields that matter here.
 */
const clubs = (
  [
    { name: 'Новый', city: ' москва' },
    { name: 'Полночь', city: 'Москва', address: 'Тёплый переулок, 7', primary_color: '#e8a33d' },
    { name: 'Бастион', city: 'Санкт-Петербург ', primary_color: 'url(https://elsewhere.example/pixel)' },
    { name: 'Новая карта', city: 'Москва', primary_color: null },
    { name: 'Без города', city: null, primary_color: '#123' },
  ] as PublicClub[]
).map(toMapClub)

test('a pin takes nothing but a colour', () => {
  // The first club has no colour field and is skipped; the others cover a valid colour, a
  // `url(...)`, null and another null.
  expect(clubs.slice(1).map((club) => club.primary_color)).toEqual([
    '#e8a33d',
    '#6366f1',
    '#6366f1',
    '#6366f1',
  ])
})

test('clubs are found by city, name and address', () => {
  // ` москва` and `Москва` merge into the capitalised form, and the null city adds nothing.
  expect(citiesOf(clubs)).toEqual(['Москва', 'Санкт-Петербург'])
  const find = (city: string | null, sought: string) => findClubs(clubs, city, sought).map(({ name }) => name)
  expect(find('Санкт-Петербург', '')).toEqual(['Бастион'])
  // Typing `е` finds `ё`.
  expect(find(null, 'теплый')).toEqual(['Полночь'])
  expect(find('Москва', ' ')).toEqual(['Новый', 'Полночь', 'Новая карта'])
})
