/*
 * Holds the rules for addresses that sign-in may lead back to. Accepted addresses must come out of
 * `ownPage` as a browser writes them, and refused ones must give nothing through any of the three
 * functions. The last test takes a page into the sign-in address and out again, and checks that
 * sign-in pages never nest in one another.
 */
import { expect, it } from 'vitest'
import { ownPage, readNextPage, signInAddress } from './next-page.ts'

it.each([
  ['/club/1?tab=tournaments&id=2#top', '/club/1?tab=tournaments&id=2#top'],
  ['/tournaments?name=Кубок', '/tournaments?name=%D0%9A%D1%83%D0%B1%D0%BE%D0%BA'],
  ['/?from=https://elsewhere.com//x', '/?from=https://elsewhere.com//x'],
])('%s is a page of this site', (address, page) => {
  expect(ownPage(address)).toBe(page)
})

it.each([
  '',
  'profile',
  '//elsewhere.com',
  '/\\elsewhere.com',
  '\\\\elsewhere.com',
  '/\t/elsewhere.com',
  '/\n/elsewhere.com',
  '/.//elsewhere.com',
  '/x/..//elsewhere.com',
  ' //elsewhere.com',
  'https://elsewhere.com',
  'https:/elsewhere.com',
  'javascript:alert(1)',
  'data:text/html,x',
  '/profile\\..',
])('%j leads nowhere', (address) => {
  expect(ownPage(address)).toBeNull()
  expect(signInAddress(address)).toBe('/auth')
  // URLSearchParams escapes the tab, line break and backslash, so `readNextPage` decodes exactly
  // the text that `ownPage` was given above.
  expect(readNextPage(`?${new URLSearchParams({ next: address })}`)).toBeNull()
})

it('leads back to the page that sent somebody to sign in, through all ways in', () => {
  const page = '/club/1?tab=tournaments&tournamentId=2'
  const address = signInAddress(page)
  expect(readNextPage(new URL(address, 'https://site').search)).toBe(page)
  // A sign-in address given as the page is unwrapped to its own `next`, so passing it through
  // again changes nothing.
  expect(signInAddress(address)).toBe(address)
  expect(signInAddress(address.replace('/auth', '/reset-password'))).toBe(address)
  expect(signInAddress('/')).toBe('/auth')
  expect(signInAddress('/auth')).toBe('/auth')
  expect(readNextPage('?next=/auth?next=/auth')).toBeNull()
})
