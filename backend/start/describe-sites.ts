import { getClubSubdomain, getCustomDomain, getSiteMode } from '../../src/core/site/site-mode.ts'

const NAMES = { platform: 'the platform', aggregator: "the clubs' portal" }

/** What opens at each address of `SITE_URL`: that a domain is missing, or that two have changed places, is seen nowhere else. */
export function describeSites(addresses = process.env.SITE_URL ?? ''): string[] {
  return addresses
    .split(' ')
    .filter(Boolean)
    .map((address) => {
      const place = { hostname: new URL(address).hostname, search: '' }
      const isClub = getClubSubdomain(place) ?? getCustomDomain(place)
      return `${address}  ${isClub ? "a club's, since neither PLATFORM_DOMAIN nor PORTAL_DOMAIN names it" : NAMES[getSiteMode(place)]}`
    })
}
