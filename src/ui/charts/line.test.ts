/*
 * Pins exact results of the chart line's geometry: the curve's path, the axis ticks and the label
 * places.
 */
import { expect, test } from 'vitest'
import { drawSmooth, findTicks, spread } from './line.ts'

test('a smooth line stays between its points', () => {
  const path = drawSmooth([
    [0, 10],
    [30, 10],
    [60, 40],
    [90, 20],
  ])
  // Flat and turning points get slope 0; the last keeps its rise of -20, so its handle lies at 20
  // + 20/3 = 26.67.
  expect(path).toBe('M0,10C10,10 20,10 30,10C40,10 50,40 60,40C70,40 80,26.67 90,20')
  expect(drawSmooth([[50, 5]])).toBe('M50,5')
})

test.each([
  [
    [100, 1810],
    [0, 1000, 2000],
  ],
  [
    [1490, 1530],
    [1480, 1500, 1520, 1540],
  ],
  [
    [100, 100],
    [100, 101],
  ],
  [
    [99, 101],
    [99, 100, 101],
  ],
])('%j lies between round figures', ([lowest = 0, highest = 0], ticks) => {
  expect(findTicks(lowest, highest)).toEqual(ticks)
})

test('labels are as far apart as possible', () => {
  expect([spread(0, 5), spread(3, 5), spread(10, 5)]).toEqual([[0], [0, 1, 2, 3], [0, 3, 5, 8, 10]])
})
