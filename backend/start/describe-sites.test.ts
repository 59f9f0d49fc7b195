import { expect, it } from 'vitest'
import { PLATFORM_DOMAIN, PORTAL_DOMAIN } from '../../src/core/site/settings.ts'
import { describeSites } from './describe-sites.ts'

it.each([
  [`https://${PLATFORM_DOMAIN}`, /the platform$/],
  [`https://www.${PORTAL_DOMAIN}`, /the clubs' portal$/],
  ['http://192.168.1.5:4000', /the platform$/],
  ['https://club.example', /a club's, since/],
  [`https://tournaments.${PLATFORM_DOMAIN}`, /a club's, since/],
])('says what opens at %s', (address, words) => {
  expect(describeSites(address)).toEqual([expect.stringMatching(words)])
})
