/*
 * Checks how addresses become lines and claims become crowds.
 */
import { expect, it } from 'vitest'
import { askerOf, lineOf } from './peers.ts'

it.each([
  ['203.0.113.7', '203.0.113.7'],
  ['::ffff:203.0.113.7', '203.0.113.7'],
  ['2001:db8:1:2ff:aaaa:bbbb:cccc:dddd', '2001:db8:1:200::'],
  ['2001:db8:1:2::7', '2001:db8:1:0::'],
  ['2001:db8::7', '2001:db8:0:0::'],
  ['::1', '::1'],
])('knows the line of %s', (address, line) => {
  expect(lineOf(address)).toBe(line)
})

it('leaves whoever works for a club out of the crowd that came with him', () => {
  // Ten minutes give floor(log2(1 + 10)) = 3. The crowd changes at 7 and 15 minutes, so the moment
  // between two calls cannot part them.
  const since = Date.now() / 1000 - 600
  const crowdOf = (sub: string, club?: string) =>
    askerOf({ role: 'authenticated', claims: { sub, since, club } }).crowd
  expect(crowdOf('one')).toBe(crowdOf('another'))
  expect([crowdOf('head', 'club'), crowdOf('director', 'club')]).toEqual(['club', 'club'])
})
