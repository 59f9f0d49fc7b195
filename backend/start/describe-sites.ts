import { getClubSubdomain, getCustomDomain, getSiteMode } from '../../src/core/site/site-mode.ts'

const NAMES = { platform: 'the platform', aggregator: "the clubs' portal" }

/** The site's addresses; who has named only its domains still gets them listed. */
const namedAddresses = ({ SITE_URL, PLATFORM_DOMAIN, PORTAL_DOMAIN }: NodeJS.ProcessEnv = process.env) =>
  SITE_URL || [PLATFORM_DOMAIN, PORTAL_DOMAIN].map((domain) => (domain ? `https://${domain}` : '')).join(' ')

/** Settings that are possible, but rarely meant: nothing else would tell of them. */
export function findDoubts(settings: NodeJS.ProcessEnv = process.env): string[] {
  const { SERVER_ADDRESS, GAME_SERVER_URL } = settings
  const hosts = namedAddresses(settings)
    .split(' ')
    .filter(Boolean)
    .map((address) => new URL(address).host)
  const doubts: string[] = []
  if (hosts.length && !SERVER_ADDRESS)
    doubts.push('SERVER_ADDRESS is missing: clubs are told to point domains of their own to 127.0.0.1')
  if (GAME_SERVER_URL && hosts.includes(new URL(GAME_SERVER_URL).host))
    doubts.push(
      'GAME_SERVER_URL names this site itself, which deals no tables then. Unless your proxy leads to another game server there, leave it out',
    )
  return doubts
}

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
