import { hostname, networkInterfaces } from 'node:os'
import { isThisMachine } from '../../../src/core/site/this-machine.ts'
import type { Incoming, Resources } from '../http/exchange.ts'
import type { Purpose } from './proofs.ts'

/** Such a link opens an account that is new, or goes to somebody whom a function has checked just now. */
const isHarmless = (purpose?: Purpose) => !purpose || purpose === 'signup' || purpose === 'magiclink'

/**
 * Links that sign their reader in lead only to hosts that this deployment knows: the places named in SITE_URL
 * (the first is the main one), the sites' domains, the clubs' subdomains of both, and this machine. Anybody can
 * name any host in a request, which proves nothing. A club's own domain may belong to somebody else tomorrow, so letters
 * about accounts that are in use don't lead there.
 */
export function createAddressFinder({ database, settings }: Pick<Resources, 'database' | 'settings'>) {
  const domains = [settings.platformDomain, settings.portalDomain, settings.hostingDomain]
  const sites = (process.env.SITE_URL ?? '')
    .split(/[\s,]+/)
    .concat(domains.map((domain) => domain && `https://${domain}`))
  const origins = sites.filter(Boolean).map((site) => new URL(site).origin)
  if (process.env.MAIL_WEBHOOK_URL && !origins.length)
    throw new Error('MAIL_WEBHOOK_URL is set, so SITE_URL must name the address that letters link to')

  const parentOf = (host: string) => origins.find((site) => host.endsWith(`.${new URL(site).hostname}`))

  /** The operator's own host beside this one: what a club calls its address are a stranger's words, which no letter brings. */
  const ownHostFor = ({ origin, hostname: host }: URL) =>
    origins.includes(origin) || isThisServer(host) ? origin : (parentOf(host) ?? origins[0] ?? origin)

  async function isOurs({ protocol, hostname: host, origin }: URL, purpose?: Purpose) {
    if (protocol !== 'http:' && protocol !== 'https:') return false
    if (origins.includes(origin) || isThisServer(host)) return true
    const parent = parentOf(host)
    const label = parent ? host.slice(0, -new URL(parent).hostname.length - 1) : null
    // Nothing is opened there, and whether there is such a club, which may be hidden, is not told to whoever tries names.
    if (!purpose && label) return !label.includes('.')
    const club = await database.run(
      `select from public.clans where subdomain = $1
         or custom_domain = $2 and custom_domain_verified and $3
       limit 1`,
      [label, host, isHarmless(purpose)],
    )
    return club.rows.length > 0
  }

  /**
   * `target` is where a link leads in the end: the address asked for, or the same page on our own host.
   * `base` is the host that opens it.
   */
  return async (
    { origin, query, caller }: Incoming,
    purpose?: Purpose,
    asked = query.get('redirect_to') ?? '',
  ): Promise<{ target: string; base: string }> => {
    const isKnown = URL.canParse(origin) && (await isOurs(new URL(origin), purpose))
    const home = isKnown ? origin : (origins[0] ?? `http://localhost:${settings.port}`)
    const isForFunction = caller.role === 'service_role'
    const base = isForFunction ? home : ownHostFor(new URL(home))
    const target = URL.canParse(asked, home) ? new URL(asked, home) : new URL(home)
    if (!(await isOurs(target, purpose))) {
      const same = new URL(home)
      same.pathname = target.pathname
      return { target: same.href, base }
    }
    // A function asks from this machine for a reader who may be elsewhere.
    return { target: target.href, base: isForFunction ? target.origin : base }
  }
}

/** Under the names and addresses by which others in its network reach this machine, too. */
function isThisServer(host: string): boolean {
  const own = Object.values(networkInterfaces()).flatMap(
    (addresses) => addresses?.map(({ address }) => address) ?? [],
  )
  return (
    isThisMachine(host) || [hostname(), `${hostname()}.local`, ...own].includes(host.replace(/^\[|\]$/g, ''))
  )
}
