/*
 * Checks that `formatBytes` picks the unit before rounding: one byte short of 1 GB stays in MB.
 */
import { expect, it } from 'vitest'
import { formatBytes } from './format.ts'

it.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [1024 ** 3 - 1, '1024 MB'],
  [1024 ** 3, '1 GB'],
])('writes %i bytes as %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text)
})
