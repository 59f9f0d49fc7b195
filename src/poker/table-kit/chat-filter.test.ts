/*
 * Checks the masking of bad words, also inside harmless longer ones, and the limits for spam.
 */
import { expect, it } from 'vitest'
import { filterProfanity, isSpamMessage } from './chat-filter.ts'

it.each([
  ['Сука, опять ривер', '****, опять ривер'],
  ['what the FUCK, shit', 'what the ****, ****'],
  ['Небо за хороший блеф', 'Н*** за хороший блеф'],
  ['Хорошая раздача', 'Хорошая раздача'],
])('%s', (text, filtered) => {
  expect(filterProfanity(text)).toEqual({ filtered, hasProfanity: filtered !== text })
})

// Five equal characters or three equal pieces are spam, one fewer is not. A line break interrupts
// a run because the dot does not match it.
it.each([
  ['ааааа', true],
  ['аааа', false],
  ['все-все-все-', true],
  ['все-все-', false],
  ['а\nа\nа\nа\nа', false],
])('%j is spam: %s', (text, isSpam) => {
  expect(isSpamMessage(text)).toBe(isSpam)
})
