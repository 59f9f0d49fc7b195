/*
 * Checks what happens to a chosen picture: whether its kind and size are accepted, how far it is
 * scaled down, and whether its bytes end too early. The files are written out in hex, so no real
 * pictures are needed.
 */
import { expect, it } from 'vitest'
import { isCutOff } from './cut-off.ts'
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

// Sides keep their ratio and round down, 266.67 to 266, but never below 1: 3 × 800 / 9000 is about
// 0.27.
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

it.each([
  // The end in its first part is that of a preview.
  ['a photo', 'ffd8 ff ffe1 0006 ffd9 0000 ffda 0002 0102 ffd9 00', true],
  ['a drawing', '89504e470d0a1a0a 00000001 49444154 00 00000000 00000000 49454e44 ae426082', true],
  ['a WebP', '52494646 06000000 57454250 0000', true],
  ['a WebP that broke off', '52494646 08000000 57454250 0000', false],
  ['a vector file', Buffer.from('<svg xmlns=""/>').toString('hex'), true],
])('sees whether %s is whole', (_, hex, isWhole) => {
  const bytes = Uint8Array.from(Buffer.from(hex.replaceAll(' ', ''), 'hex'))
  expect(isCutOff(new DataView(bytes.buffer))).toBe(!isWhole)
  // Nine bytes fewer leave the photo 11 and the WebP 5, below the minimum of 12. The drawing keeps
  // 24, but its last chunk starts at 21 and needs 8 more.
  const cut = new DataView(bytes.buffer, 0, bytes.length - 9)
  if (isWhole && !hex.startsWith('3c')) expect(isCutOff(cut)).toBe(true)
})
