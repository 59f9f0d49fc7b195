/*
 * Checks what planNamedEntries decides for people typed together, with the lookup's answers made
 * by hand and matched to the people by position. Short lines stand for a person and his answer at
 * once, and just the outcomes are compared, in the order typed.
 */
import { expect, it } from 'vitest'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import { makePlaceholderEmail, planNamedEntries } from './registration-lists.ts'

/** The platform knows those with a number by it; each number is somebody who fits. */
const toFound = (person: string) =>
  (person.match(/\d/g) ?? []).map((id) => ({ id, name: person, fits: true }) as KnownPlayer)

/**
 * «Олег 23 → 3» gives the name «Олег», the answers 2 and 3, and 3 as the chosen id.
 */
const plan = (people: string[]) =>
  planNamedEntries(
    people.map((person) => ({ name: person.replace(/ \d.*/, ''), player_id: /→ (.*)/.exec(person)?.[1] })),
    { found: people.map(toFound), registeredIds: ['1'] },
  ).map(({ outcome }) => outcome)

it('enters each person of a list once', () => {
  // Иван is repeated by his id 2; Артём has no id, so his name and missing number decide.
  expect(plan(['Анна 1', 'Иван 2', 'ИВАН 2', 'Артём', 'артем  '])).toEqual([
    'already registered',
    'known player',
    'repeated',
    'new player',
    'repeated',
  ])
})

it('asks who somebody is whose name several have, and takes whom the director says', () => {
  // An asked line skips the check for repeats, so choosing 3 next still counts as the first time.
  // `new` and `new2` are different ids, hence two new people.
  expect(plan(['Олег 23', 'Олег 23 → 3', 'Олег 23 → new', 'Олег 23 → new2', 'Олег 23 → 3'])).toEqual([
    'asked',
    'known player',
    'new player',
    'new player',
    'repeated',
  ])
})

it('asks where the name speaks against the number, or the number against the name', () => {
  const husband = {
    id: 'сергей',
    name: 'Сергей Ким',
    found_by: 'phone',
    is_member: true,
    fits: false,
  } as KnownPlayer
  const namesake = { ...husband, id: 'анна', name: 'Анна', found_by: 'name' } as KnownPlayer
  const settle = (people: { name: string; phone?: string }[], found: KnownPlayer[][]) =>
    planNamedEntries(people, { found, registeredIds: [] }).map(({ outcome }) => outcome)
  expect(settle([{ name: 'Вера' }, { name: 'Анна' }], [[husband], [namesake]])).toEqual(['asked', 'asked'])
  // The number's holder stands there himself, and two of one name have numbers of their own.
  const couple = [
    { name: 'Сергей' },
    { name: 'Вера' },
    { name: 'Олег', phone: '1' },
    { name: 'Олег', phone: '2' },
  ]
  // Сергей's id is among those meant when Вера is judged. Without one of the numbers 1 and 2 the
  // second Олег would be repeated.
  expect(settle(couple, [[{ ...husband, fits: true }], [husband], [], []])).toEqual([
    'known player',
    'new player',
    'new player',
    'new player',
  ])
})

it('makes an address out of a name', () => {
  expect(makePlaceholderEmail('  Big   Slick ')).toBe('big.slick@players.tavrello.invalid')
})
