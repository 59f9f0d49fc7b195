/*
 * Checks how readPlace takes typed coordinates, and that formatPlace writes them so that they read
 * back unchanged.
 */
import { expect, test } from 'vitest'
import { formatPlace, readPlace } from './place.ts'

const moscow = { latitude: 55.7558, longitude: 37.6173 }

// In «55,7558, 37,6173» only the comma before the space parts the numbers; 155.7 exceeds the 90
// degrees of latitude.
test.each([
  ['55.7558, 37.6173', moscow],
  ['55.7558,37.6173', moscow],
  ['55,7558, 37,6173', moscow],
  [' 55.7558 37.6173 ', moscow],
  ['-33.9; 18', { latitude: -33.9, longitude: 18 }],
  ['', null],
  ['Тверская, 1', undefined],
  ['55.7558', undefined],
  ['155.7, 37.6', undefined],
])('"%s" names a place', (text, place) => {
  expect(readPlace(text)).toEqual(place)
  if (place) expect(readPlace(formatPlace(place))).toEqual(place)
})
