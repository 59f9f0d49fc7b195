import { PLATFORM_ADDRESS } from '../../../src/core/site/settings.ts'
import { isThisMachine } from '../../../src/core/site/this-machine.ts'

/** The platform's own addresses, the main one first. */
const ownSites = () =>
  (process.env.SITE_URL ?? '')
    .split(/[\s,]+/)
    .filter(Boolean)
    .concat(PLATFORM_ADDRESS)
    .map((site) => new URL(site).origin)

/** Whether an address that came from outside is a page of this platform. */
export function isOwnPage(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, hostname, origin } = new URL(address)
  return /^https?:$/.test(protocol) && (ownSites().includes(origin) || isThisMachine(hostname))
}

/** A page of the platform, as links from elsewhere name it. */
export const ownPage = (path: string) => (ownSites()[0] ?? '') + path
