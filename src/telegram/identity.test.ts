/*
 * Checks how the mini app works out whose Telegram an account belongs to, who launched it, which
 * club is meant, and where a link leads. The functions under test take what they need as
 * arguments, so no browser address, storage or backend is set up.
 */
import { expect, test } from 'vitest'
import { findInMiniApp } from './addresses.ts'
import { identityOf, readLaunchPayload, resolveTelegramClubId } from './identity.ts'

const CLUB = '11111111-2222-3333-4444-555555555555'
const OTHER = '99999999-2222-3333-4444-555555555555'

test.each([
  ['telegram_777@accounts.tavrello.invalid', CLUB, 777],
  ['telegram_777@accounts.tavrello.invalid', null, 777],
  [`telegram_777@bot5.${CLUB}.accounts.tavrello.invalid`, CLUB, 777],
  // A club's own bot has vouched for him there only.
  [`telegram_777@bot5.${CLUB}.accounts.tavrello.invalid`, OTHER, null],
  [`telegram_777@bot5.${CLUB}.accounts.tavrello.invalid`, null, null],
  // Anybody could sign up with these.
  ['telegram_777@example.com', CLUB, null],
  ['telegram_777@accounts.tavrello.invalid.example.com', CLUB, null],
  ['vera@example.com', CLUB, null],
])('the account %s opens the mini app of %s as %s', (email, clubId, id) => {
  // The metadata is empty, so the number can come only from the email address.
  expect(identityOf({ email, user_metadata: {} }, clubId)).toBe(id)
})

test('who came by Telegram is still known after he has added an address', () => {
  // The id is text here and a number in the result.
  const user = { email: 'vera@example.com', user_metadata: { telegram_id: '777' } }
  expect(identityOf(user, CLUB)).toBe(777)
})

test('launch data name a person, whatever else they hold', () => {
  // URLSearchParams escapes the `&` in the name, which would otherwise cut the user field in two.
  const data = (user: unknown) => String(new URLSearchParams({ user: JSON.stringify(user), auth_date: '5' }))
  const anna = { id: 7, first_name: 'Анна & Ко', username: 'anna' }
  expect(readLaunchPayload(data(anna))).toMatchObject({ id: 7, firstName: 'Анна & Ко', authDate: 5 })
  // The first two have no user at all, the third is a lone brace that JSON.parse throws on, and
  // the last two fail on the id: 0 is not positive, and '7' is text.
  for (const broken of [undefined, '', 'user=%7B', data(null), data({ id: 0 }), data({ id: '7' })])
    expect(readLaunchPayload(broken)).toBeNull()
})

test('the club is the one asked for, then the one in the address, then the one remembered', () => {
  const find = (asked: string | null, search: string, hash = '', stored: string | null = null) =>
    resolveTelegramClubId(asked, { search, hash }, stored)
  expect(find(CLUB, `?club=${OTHER}`)).toBe(CLUB)
  // '5' is not a UUID and is passed over; the query string then wins over the hash.
  expect(find('5', `?club_id=${OTHER}`, `#club=${CLUB}`)).toBe(OTHER)
  expect(find(null, '', `#tgWebAppData=x&club=${CLUB}`, OTHER)).toBe(CLUB)
  // A name that is no UUID does not block the remembered club.
  expect(find(null, '?club=none', '', OTHER)).toBe(OTHER)
  expect(find(null, '', '', 'none')).toBeNull()
})

// The club of the open page is carried over, but its tab and player are not. In the second case
// the link's own `tab=clan` is overwritten in place, which is why `tab` stands before `club`.
test.each([
  ['/', '', '/telegram?tab=home'],
  ['/profile?tab=clan', `?club=${CLUB}&tab=rating&player=7`, `/telegram?tab=profile&club=${CLUB}`],
  ['/tournaments?tournamentId=5', '', '/telegram?tournamentId=5&tab=tournaments'],
  [`/club/${OTHER}?tab=rating`, `?club=${CLUB}`, `/telegram?tab=rating&club=${OTHER}`],
  ['/club-admin', '', null],
  ['/telegram?tab=rating', '', null],
])('a link to %s leads to its place in the mini app', (link, search, place) => {
  expect(findInMiniApp(new URL(link, 'https://tavrello.ru'), search)).toBe(place)
})
