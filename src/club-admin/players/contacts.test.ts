import { expect, it } from 'vitest'
import { normalizePhone, normalizeTelegramUsername } from './contacts.ts'

it('keeps of contacts only what tells people apart', () => {
  expect(normalizePhone('+7 (999) 123-45-67')).toBe('+79991234567')
  expect(normalizePhone('8 999 123 45 67')).toBe('89991234567')
  expect(normalizePhone('нет')).toBe('')
  expect(normalizeTelegramUsername('@Ivan_Petrov ')).toBe('ivan_petrov')
  expect(normalizeTelegramUsername('@@ivan')).toBe('@ivan')
  expect(normalizeTelegramUsername('https://t.me/Ivan?start=1')).toBe('ivan')
})
