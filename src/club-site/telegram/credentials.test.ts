/*
 * Pins down what readChannel makes of typed or pasted channels: a name with @, a bare number, an
 * empty text, or undefined for anything else.
 */
import { expect, test } from 'vitest'
import { readChannel } from './credentials.ts'

test.each([
  ['@polnoch', '@polnoch'],
  [' polnoch ', '@polnoch'],
  ['https://t.me/polnoch', '@polnoch'],
  ['t.me/s/polnoch/15', '@polnoch'],
  ['-1001234567890', '-1001234567890'],
  ['', ''],
  ['https://t.me/+AbCdEf', undefined],
  ['https://vk.com/polnoch', undefined],
  ['Канал клуба', undefined],
])('takes the channel «%s» as %s', (typed, channel) => expect(readChannel(typed)).toBe(channel))
