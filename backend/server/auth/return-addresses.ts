import type { Incoming, Resources } from '../exchange.ts'

/**
 * Links in letters sign their reader in, so they lead to this site and nowhere else: to the places
 * named in SITE_URL (the first is the main one), to the clubs' own hosts, and to this machine.
 * Without SITE_URL the host that a request names is believed; a server that sends real letters
 * must not do that, since anybody can name any host.
 */
export function createAddressFinder({ database }: Pick<Resources, 'database'>) {
  const sites = (process.env.SITE_URL ?? '').split(/[\s,]+/).filter(Boolean)
  const origins = sites.map((site) => new URL(site).origin)
  if (process.env.MAIL_WEBHOOK_URL && !origins.length)
    throw new Error('MAIL_WEBHOOK_URL is set, so SITE_URL must name the address that letters link to')

  async function isOurs(address: URL, requestOrigin: string): Promise<boolean> {
    const { protocol, hostname, origin } = address
    if (protocol !== 'http:' && protocol !== 'https:') return false
    if (origins.includes(origin) || hostname === 'localhost' || hostname === '127.0.0.1') return true
    if (!origins.length && origin === requestOrigin) return true
    const parent = origins.find((site) => hostname.endsWith(`.${new URL(site).hostname}`))
    const label = parent ? hostname.slice(0, -new URL(parent).hostname.length - 1) : null
    const club = await database.run(
      'select from public.clans where subdomain = $1 or (custom_domain = $2 and custom_domain_verified) limit 1',
      [label, hostname],
    )
    return club.rows.length > 0
  }

  /**
   * `target` is where a link leads in the end: the address asked for when it is ours, else the front
   * page. `base` is the host that redeems it. A function with the service key answers for both.
   */
  return async ({ origin, query, caller }: Incoming): Promise<{ target: string; base: string }> => {
    const home = (await isOurs(new URL(origin), origin)) ? origin : String(origins[0])
    const asked = query.get('redirect_to')
    if (!asked || !URL.canParse(asked, home)) return { target: home, base: home }
    const { href, origin: host } = new URL(asked, home)
    if (caller.role === 'service_role') return { target: href, base: host }
    return { target: (await isOurs(new URL(href), origin)) ? href : home, base: home }
  }
}
