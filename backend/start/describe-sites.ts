import { getClubSubdomain, getCustomDomain, getSiteMode } from '../../src/core/site/site-mode.ts'

const NAMES = { platform: 'the platform', aggregator: "the clubs' portal" }

/** The site's addresses; who has named only its domains still gets them listed. */
const namedAddresses = ({ SITE_URL, PLATFORM_DOMAIN, PORTAL_DOMAIN } = process.env) =>
  SITE_URL || [PLATFORM_DOMAIN, PORTAL_DOMAIN].map((domain) => (domain ? `https://${domain}` : '')).join(' ')

/** What opens at each address of the site: that a domain is missing, or that two have changed places, is seen nowhere else. */
export function describeSites(addresses = namedAddresses()): string[] {
  return addresses
    .split(' ')
    .filter(Boolean)
    .map((address) => {
      const place = { hostname: new URL(address).hostname, search: '' }
      const isClub = getClubSubdomain(place) ?? getCustomDomain(place)
      return `${address}  ${isClub ? "a club's, since neither PLATFORM_DOMAIN nor PORTAL_DOMAIN names it" : NAMES[getSiteMode(place)]}`
    })
}
