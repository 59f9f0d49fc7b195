/*
 * Sends pasted text through parseNameList and then planNamedEntries, and compares one result for
 * each name in the order of the lines. The address made from a name is checked apart from that.
 */
import { expect, it } from 'vitest'
import { makePlaceholderEmail, parseNameList, planNamedEntries } from './registration-lists.ts'

const players = [
  { id: 'anna', name: 'Анна Котова' },
  { id: 'ivan', name: 'Иван Петров' },
  { id: 'oleg 1', name: 'Олег' },
  { id: 'oleg 2', name: 'Олег' },
]

/**
 * Infinity stays the same however often a place is taken off it; `given` is spread last, so a test
 * can set its own limit.
 */
const plan = (text: string, given: { freePlaces?: number; ignoresCase?: boolean } = {}) =>
  planNamedEntries(parseNameList(text), {
    players,
    registeredIds: ['anna'],
    freePlaces: Number.POSITIVE_INFINITY,
    ignoresCase: false,
    ...given,
  }).map(({ name, outcome }) => `${name}: ${outcome.kind}`)

it('enters each person of a pasted list once', () => {
  expect(plan(' Иван Петров \r\n\n  \nИван Петров\nАнна Котова\nОлег\nОлег\nМакс "Туз" 100%')).toEqual([
    'Иван Петров: known player',
    'Иван Петров: repeated',
    'Анна Котова: already registered',
    'Олег: new player',
    'Олег: repeated',
    'Макс "Туз" 100%: new player',
  ])
  // Blank lines are dropped before names are read, so nothing is left to plan.
  expect(plan(' \n ')).toEqual([])
})

// A place is taken off only after the checks for repeated and registered people, so those use up
// none.
it('stops when the tournament is full', () => {
  expect(plan('Анна Котова\nИван Петров\nПётр\nЗоя', { freePlaces: 2 })).toEqual([
    'Анна Котова: already registered',
    'Иван Петров: known player',
    'Пётр: new player',
    'Зоя: tournament full',
  ])
})

it('takes small letters for capitals where the screen does', () => {
  expect(plan('иван петров\nИВАН ПЕТРОВ', { ignoresCase: true })).toEqual([
    'иван петров: known player',
    'ИВАН ПЕТРОВ: repeated',
  ])
  expect(plan('иван петров')).toEqual(['иван петров: new player'])
})

it('makes an address out of a name', () => {
  // Trimming comes first, or the outer spaces would become dots too.
  expect(makePlaceholderEmail('  Big   Slick ')).toBe('big.slick@players.tavrello.invalid')
})
