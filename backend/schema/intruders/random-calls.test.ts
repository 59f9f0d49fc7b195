import { expect, it } from 'vitest'
import { openCopy } from '../../server/testing-database.ts'
import { callAtRandom } from './random-calls.ts'

// What fails by chance has been found by chance: a second try would hide it.
it('leaves others what they have, and the sums right, whatever a gang calls in whatever order', {
  retry: 0,
}, async () => {
  const database = await openCopy()
  const { found } = await callAtRandom(database, { seed: 1, isOver: (steps) => steps >= 2000 })
  expect(found).toEqual([])
  await database.close()
})
