/*
 * Checks who loses his place when a line is full: the tests fill a small hall and read the names
 * given up, in order.
 */
import { expect, it } from 'vitest'
import { createShares, type Holder } from './shares.ts'

function openHall(most: number) {
  const gone: string[] = []
  const shares = createShares<Holder & { name: string }>(most, ({ name }) => gone.push(name))
  const come = (name: string, account?: string | null, amount = 1, line = 'hall', club?: string) =>
    shares.add({ name, account, line, club }, amount)
  return { gone, come }
}

it('takes from the greediest what he opened last, and refuses him more', () => {
  const { gone, come } = openHall(10)
  come('first tab', 'greedy', 3)
  come('second tab', 'greedy', 5)
  expect(come('phone', 'modest', 2)).toBe(true)
  // Greedy would have 9 of 11, and his newest holder is this very tab, so it is refused and nobody
  // is given up.
  expect(come('third tab', 'greedy', 1)).toBe(false)
  expect(gone).toEqual([])
  expect(come('director', 'director', 2)).toBe(true)
  expect(gone).toEqual(['second tab'])
  expect(come('elsewhere', 'greedy', 10, 'home')).toBe(true)
})

it('lets in whoever has yet to say who he is, and keeps the screen that was there before a crowd of visitors', () => {
  const { gone, come } = openHall(3)
  for (const name of ['hall’s screen', 'visitor', 'last visitor']) come(name, null)
  expect(come('new visitor', null)).toBe(false)
  expect(come('new phone')).toBe(true)
  expect(gone).toEqual(['last visitor'])
  // Now visitors and those without an account have two each. The tie goes against the visitors;
  // with silent too it is three to one, and new phone, the oldest unknown, goes.
  come('silent')
  come('silent too')
  expect(gone).toEqual(['last visitor', 'visitor', 'new phone'])
})

it('takes from no club and from nobody who was there before, however many accounts come', () => {
  const { gone, come } = openHall(5)
  for (const name of ['clock', 'director', 'desk']) come(name, 'head', 1, 'hall', 'club')
  come('player', 'player')
  // The first fills the hall. The next two tie at one with the others and, as the last to come,
  // are refused themselves.
  for (const name of ['1', '2', '3']) come(name, name)
  expect(gone).toEqual([])
  expect(come('phone')).toBe(true)
  expect(gone).toEqual(['1'])
})
