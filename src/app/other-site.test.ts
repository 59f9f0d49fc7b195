/*
 * Follows the address of a push through the same two steps as the application: first the site's
 * own entries in `ADDRESSES`, then `isForPlatform` for what has no screen there. The result is a
 * word or a screen's name, which the table of cases compares for all three kinds of site.
 */
import { matchPath } from 'react-router'
import { expect, it } from 'vitest'
import { findHeadPage } from '@/core/notifications/admin-push-texts.ts'
import { findPushPage } from '@/core/notifications/club-push-texts.ts'
import type { SiteKind } from '@/core/site/site.ts'
import { ADDRESSES } from './addresses.ts'
import { isForPlatform } from './other-site.ts'

/**
 * The two differ in the last digit only. Both have to be real UUIDs, or `isForPlatform` would
 * leave the other club's page on this host.
 */
const OWN = '7d0f3c1e-58a6-4b0e-9c55-3b6a1c1f2d01'
const OTHER = '7d0f3c1e-58a6-4b0e-9c55-3b6a1c1f2d02'

/** The screen on which a push ends that is pressed on a device of this site. */
function press(site: SiteKind, page: string): string {
  // The base makes a relative page parseable, and `pathname` drops the query: /profile?tab=clan
  // becomes /profile.
  const { pathname } = new URL(page, 'http://site.example')
  const screen = ADDRESSES.find(
    ({ sites, path }) => (sites as readonly SiteKind[]).includes(site) && matchPath(path, pathname),
  )?.screen
  if (screen) return screen
  // This goes one level deep at most, as `isForPlatform` is false for the platform itself.
  if (isForPlatform(site, pathname, OWN)) return `platform: ${press('platform', page)}`
  return site === 'club' ? 'its club' : 'nothing'
}

it.each([
  ['for the head', findHeadPage(OWN, { tournamentId: 't' }), 'ClubAdminRoute', 'platform: ClubAdminRoute'],
  ['for players', findPushPage(OWN, { event: 'rating_change' }), 'ClubMobileSite', 'its club'],
  [
    'of another club',
    findPushPage(OTHER, { tournamentId: 't' }),
    'ClubMobileSite',
    'platform: ClubMobileSite',
  ],
  ['for a family', '/profile?tab=clan', 'ProfilePage', 'ProfilePage'],
  ['of an earlier version', '/club-admin', 'ClubAdminRoute', 'platform: ClubAdminRoute'],
])('a push %s opens its page on each site', (_, page, onPlatform, onClubSite) => {
  expect(press('platform', page)).toBe(onPlatform)
  // The portal has some of these screens itself and hands /club-admin on; without the prefix both
  // ways must end on the same screen.
  expect(press('aggregator', page).replace('platform: ', '')).toBe(onPlatform)
  expect(press('club', page)).toBe(onClubSite)
})

it("leaves a club's host the addresses of its former site", () => {
  // None has an entry for a club's host, and 'about' is no UUID, so /club/about isn't taken for
  // another club.
  expect(['/', '/club/about', '/admin'].map((page) => press('club', page))).toEqual(Array(3).fill('its club'))
})
