import { setTimeout } from 'node:timers/promises'
import { expect, it } from 'vitest'
import { createSharedReads } from './shared-reads.ts'

it('answers all who ask the same at once, and nobody with what was read before he asked', async () => {
  const share = createSharedReads<number>()
  let stored = 1
  let reads = 0
  const ask = (key = 'entries') =>
    share(
      key,
      (work) => work(),
      async () => {
        reads++
        const found = stored
        await setTimeout(10)
        if (key === 'broken') throw new Error('no answer')
        return found
      },
    )
  const early = ask()
  stored = 2
  const late = Promise.all(Array.from({ length: 50 }, () => ask()))
  expect(await early).toBe(1)
  expect(await late).toEqual(Array(50).fill(2))
  expect(reads).toBe(2)
  const broken = await Promise.allSettled([ask('broken'), ask('broken')])
  expect(broken.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(await ask()).toBe(2)
})
