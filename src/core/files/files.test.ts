import { expect, it } from 'vitest'
import { MEGABYTE, PICTURES, refuseFile } from './file-rules.ts'
import { fitInto, jpegQuality } from './shrink-picture.ts'

it.each([
  ['image/gif', 5 * MEGABYTE, undefined],
  ['image/png', 5 * MEGABYTE + 1, 'Максимум 5MB'],
  ['image/svg+xml', 1, 'Выберите изображение'],
  ['', 1, 'Выберите изображение'],
])('a file of kind "%s" with %i bytes: %s', (type, size, refusal) => {
  expect(refuseFile({ type, size }, PICTURES)).toBe(refusal)
})

it.each([
  [
    [4000, 3000],
    [800, 600],
  ],
  [
    [1000, 3000],
    [266, 800],
  ],
  [
    [600, 400],
    [600, 400],
  ],
  [
    [9000, 3],
    [800, 1],
  ],
])('a picture of %j is made %j', ([width = 0, height = 0], smaller) => {
  expect(fitInto(width, height, 800)).toEqual(smaller)
})

it('takes more from larger files', () => {
  expect([1, 3, 6, 12].map((size) => jpegQuality(size * MEGABYTE))).toEqual([0.85, 0.75, 0.7, 0.6])
})
