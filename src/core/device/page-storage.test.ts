/*
 * Runs `provideStorage` on a made-up window whose `localStorage` throws when it is looked at, and
 * expects that one alone to be replaced.
 */
import { expect, it, vi } from 'vitest'
import { provideStorage } from './page-storage.ts'

it('stands in for a storage that the browser refuses, and leaves one that works alone', () => {
  const working = { getItem: () => null }
  // The getter has to be configurable, or `provideStorage` couldn't define its own value over it.
  const browser = Object.defineProperty({ sessionStorage: working }, 'localStorage', {
    configurable: true,
    get() {
      throw new DOMException('Access is denied for this document', 'SecurityError')
    },
  }) as unknown as Window
  vi.stubGlobal('window', browser)
  provideStorage()
  expect(browser.sessionStorage).toBe(working)
  const { localStorage } = browser
  localStorage.setItem('language', 'en')
  // 'getItem' is an inherited method and no stored text, so it reads as null.
  expect([localStorage.getItem('language'), localStorage.getItem('getItem')]).toEqual(['en', null])
  expect(Object.keys(localStorage)).toEqual(['language'])
  localStorage.removeItem('language')
  expect(localStorage.getItem('language')).toBeNull()
})
