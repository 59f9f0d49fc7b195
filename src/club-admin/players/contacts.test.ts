/*
 * Checks how contacts typed by hand are cut down to what can be compared or stored.
 */
import { expect, it } from 'vitest'
import { firstPhone, normalizePhone, normalizeTelegramUsername } from './contacts.ts'

it('keeps of contacts only what tells people apart', () => {
  expect(normalizePhone('+7 (999) 123-45-67')).toBe('+79991234567')
  expect(normalizePhone('8 999 123 45 67')).toBe('89991234567')
  expect(normalizePhone('нет')).toBe('')
  expect(normalizeTelegramUsername('@Ivan_Petrov ')).toBe('ivan_petrov')
  // Only one leading «@» goes, since the pattern is tied to the start.
  expect(normalizeTelegramUsername('@@ivan')).toBe('@ivan')
  expect(normalizeTelegramUsername('https://t.me/Ivan?start=1')).toBe('ivan')
})

// Twenty digits split by a mere space exceed the limit of fifteen, so neither number is taken.
it.each([
  ['8 916 123-45-67, мама 8 916 765-43-21', '8 916 123-45-67'],
  ['79161234567 79167654321', '79161234567'],
  ['9161234567 9167654321', ''],
  ['9161234567.0', '9161234567'],
  ['+7\u2011916\u2011123\u201145\u201167 доб. 5', '+7\u2011916\u2011123\u201145\u201167'],
  ['звонить жене', ''],
])('takes from «%s» the number «%s»', (typed, phone) => {
  expect(firstPhone(typed)).toBe(phone)
})
