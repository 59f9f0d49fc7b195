/*
 * Plays one takeover through with fixed times, without a network or a state around it.
 */
import { expect, it } from 'vitest'
import { claimControl, followUntil, hearClaim, takeOver } from './election.ts'

const LAPTOP = { id: 'a', label: 'Десктоп', isPhone: false }
const TABLET = { id: 'b', label: 'Планшет', isPhone: false }

it('a device that took over for a silent one gives way to its taps, but not to its mere return', () => {
  const laptop = claimControl(followUntil(0), LAPTOP, 1000)
  const follower = laptop.claim ? hearClaim(followUntil(0), laptop.claim, 1000) : laptop
  // Claims at 1001, just above the laptop's 1000: its repeated claim of 1000 loses at 20 000,
  // while a tap made at 4000 wins.
  const tablet = takeOver(follower, TABLET, 9000)
  const isKeptFrom = ({ claim }: typeof laptop) => claim && hearClaim(tablet, claim, 20_000).isController

  expect(tablet).toMatchObject({ isController: true, controllerInfo: 'Планшет' })
  expect(isKeptFrom(takeOver(laptop, LAPTOP, 20_000))).toBe(true)
  expect(isKeptFrom(claimControl(laptop, LAPTOP, 4000))).toBe(false)
})
