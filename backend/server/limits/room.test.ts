/*
 * Follows who gets room, who waits and who loses a piece when a room of 100 is full.
 */
import { expect, it } from 'vitest'
import { createRoom } from './room.ts'

it('waits a moment for room, and then takes it from whoever holds the most', async () => {
  const enter = createRoom(100)
  const gone: string[] = []
  const hold = (asker: string, size: number) =>
    enter({ account: asker }, size, () => gone.push(`${asker} ${size}`))
  const first = await hold('modest', 30)
  await hold('greedy', 20)
  await hold('greedy', 50)
  setImmediate(() => first?.())
  expect(await hold('other', 30)).not.toBeNull()
  expect(gone).toEqual([])
  // Greedy holds 70, and a tenth of that is less than 40, so modest waits out the second. Then 70
  // itself is compared with 40, and the piece of 50 goes.
  expect(await hold('modest', 40)).not.toBeNull()
  expect(gone).toEqual(['greedy 50'])
  const later = new Promise((done) => setImmediate(done, 'later'))
  expect(await Promise.race([hold('small', 3), later])).toBeTypeOf('function')
  // He would hold the most himself now.
  expect(await hold('greedy', 60)).toBeNull()
})

it('lets no line fill it with many accounts', async () => {
  const enter = createRoom(100)
  const gone: string[] = []
  const hold = (line: string, account: string, size: number) =>
    enter({ line, account }, size, () => gone.push(line + account))
  for (const account of ['1', '2', '3', '4']) await hold('a', account, 25)
  // Needs no wait: a tenth of the 100 on line a is 10, more than the 5 wanted.
  expect(await hold('b', '1', 5)).not.toBeNull()
  expect(gone).toEqual(['a1'])
})
