/*
 * Checks that one buffer sent to many is counted once, while separate buffers of one account fill
 * the memory until it is refused.
 */
import { expect, it } from 'vitest'
import type { Exchange } from '../http/front-door.ts'
import { createLimits, MB } from './limits.ts'

it('gives one answer to a whole hall, and no line more of its own than there is room for', async () => {
  const limitsOf = createLimits(async () => {})
  const exchange = { abort() {}, onEnd() {} } as unknown as Exchange
  const give = (account: string, body: Buffer) =>
    limitsOf({ line: 'hall', account }, exchange).give({ status: 200, headers: {}, body })
  const entries = Buffer.alloc(MB)
  const phones = Array.from({ length: 300 }, (_, at) => give(`player ${at}`, entries))
  await expect(Promise.all(phones)).resolves.toHaveLength(300)
  // The shared MB leaves 31 of 32 free and onEnd drops each release, so nine of these forty wait
  // in vain.
  const greedy = Array.from({ length: 40 }, () => give('one', Buffer.alloc(MB)))
  await expect(Promise.all(greedy)).rejects.toMatchObject({ status: 429 })
})
