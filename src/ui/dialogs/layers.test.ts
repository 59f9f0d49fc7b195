/*
 * Checks which open layers count as having no history entry, by their order.
 */
import { afterEach, expect, it } from 'vitest'
import { getLayersWithoutEntry, setLayers } from './layers.ts'

// The list is module state and would otherwise outlast a test.
afterEach(() => setLayers([]))

const question = { close() {}, isInAddress: false, closesOnEscape: true, openedAt: 0 }
const purchase = { ...question, isInAddress: true }

// Only layers after the last one in the address are expected.
it.each([
  ['a question over a purchase', [purchase, question], [question]],
  ['a purchase over a question', [question, purchase], []],
  ['a question over both', [question, purchase, question], [question]],
])('of %s Back closes what lies on top', (_, open, closed) => {
  setLayers(open)
  expect(getLayersWithoutEntry()).toEqual(closed)
})
