import {
  HOSTING_DOMAIN,
  PLATFORM_ADDRESS,
  PLATFORM_DOMAIN,
  PORTAL_ADDRESS,
  PORTAL_DOMAIN,
} from './settings.ts'
import { RESERVED_SUBDOMAINS, SUBDOMAIN } from './subdomain.ts'
import { isThisMachine } from './this-machine.ts'

export type SiteMode = 'platform' | 'aggregator'

/** Clubs live under the first two, the portal's before the platform's; on a machine of one's own under the last. */
const CLUB_PARENTS = [PORTAL_DOMAIN, PLATFORM_DOMAIN, 'localhost']

const DOMAIN_NAME = /^[a-z0-9]([a-z0-9.-]*[a-z0-9])?\.([a-z]{2,}|xn--[a-z0-9-]+)$/

type Address = Pick<Location, 'hostname' | 'search'>

/**
 * A name without dots, such as `localhost`, or an IP address, such as a laptop's in the hall, serves all sites itself.
 * Everything else is somebody's domain, however it is spelled: `club.ru.` is the club's, too.
 */
const servesAll = (hostname: string) => /^([^.]+|[\d.]+)$/.test(hostname)

/** On a machine that serves all sites a query parameter stands in for the host. */
export const localParameter = ({ hostname, search }: Address, name: string) =>
  servesAll(hostname) ? new URLSearchParams(search).get(name) || null : null

/** The label of a club's site under the portal's or the platform's domain. */
export function getClubSubdomain(address: Address): string | null {
  const { hostname } = address
  if (servesAll(hostname)) return localParameter(address, 'subdomain')
  for (const parent of CLUB_PARENTS) {
    if (!hostname.endsWith(`.${parent}`)) continue
    const label = hostname.slice(0, -parent.length - 1)
    if (RESERVED_SUBDOMAINS.includes(label)) return null
    if (SUBDOMAIN.test(label)) return label
  }
  return null
}

/** Where the site of a club with this label is found from here. */
export function getClubAddresses(label: string, { hostname, port }: Pick<Location, 'hostname' | 'port'>) {
  const place = port && `:${port}`
  if (isThisMachine(hostname)) return [`http://${label}.localhost${place}`]
  if (servesAll(hostname)) return [`http://${hostname}${place}/?subdomain=${label}`]
  return [PORTAL_DOMAIN, PLATFORM_DOMAIN].map((domain) => `https://${label}.${domain}`)
}

/** A host that belongs to none of ours is a club's own domain. */
export function getCustomDomain(address: Address): string | null {
  const { hostname } = address
  if (servesAll(hostname)) return localParameter(address, 'custom_domain')
  const known = [...CLUB_PARENTS, HOSTING_DOMAIN]
  if (known.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`))) return null
  return DOMAIN_NAME.test(hostname) ? hostname : null
}

export function getSiteMode(address: Address): SiteMode {
  const { hostname } = address
  const isPortal =
    hostname === PORTAL_DOMAIN ||
    hostname === `www.${PORTAL_DOMAIN}` ||
    (hostname.endsWith(`.${PORTAL_DOMAIN}`) && getClubSubdomain(address) !== null)
  return isPortal || localParameter(address, 'mode') === 'aggregator' ? 'aggregator' : 'platform'
}

const SITE_ADDRESSES: Record<SiteMode, string> = { platform: PLATFORM_ADDRESS, aggregator: PORTAL_ADDRESS }

/** How one site links to a page of another; a machine that serves them all keeps people on itself. */
export function getSiteAddress(
  mode: SiteMode,
  page: string,
  { hostname, port }: Pick<Location, 'hostname' | 'port'>,
): string {
  const isClubHere = hostname.endsWith('.localhost')
  if (!isClubHere && !servesAll(hostname)) return SITE_ADDRESSES[mode] + page
  const host = isClubHere ? `http://localhost${port && `:${port}`}` : ''
  const standIn = mode === 'aggregator' ? `${page.includes('?') ? '&' : '?'}mode=aggregator` : ''
  return host + page + standIn
}
