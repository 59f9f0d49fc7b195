/*
 * Exercises fresh in-memory quotas through spending, refunding and refusal, to show that refunds
 * are themselves limited.
 */
import { expect, it } from 'vitest'
import { createQuotas } from './quotas.ts'

it('gives back what came to nothing, though not without end', () => {
  const { spend, giveBack } = createQuotas()
  const limits = { letters: 3 }
  let tries = 0
  const fail = () => {
    spend(limits)
    tries++
    giveBack(limits)
  }
  expect(() => {
    for (;;) fail()
  }).toThrow('Request rate limit reached')
  // Three tries are refunded, the next three stay counted, and the seventh spend throws before the
  // increment.
  expect(tries).toBe(6)
})

it('counts nothing for what is refused', () => {
  const { spend, isBegun } = createQuotas()
  spend({ line: 1 })
  // The full line refuses both keys, though stranger has room.
  expect(() => spend({ stranger: 5, line: 1 })).toThrow('Request rate limit reached')
  expect(isBegun('stranger', 1)).toBe(false)
})
