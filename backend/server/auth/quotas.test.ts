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
  expect(tries).toBe(6)
})
