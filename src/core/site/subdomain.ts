/** Hosts of the sites' own, which no club gets. */
export const RESERVED_SUBDOMAINS = ['www', 'api', 'mail', 'ftp', 'admin', 'staging']

export const SUBDOMAIN = /^[a-z0-9]([a-z0-9-]*[a-z0-9])?$/

export const ONLY_LATIN = 'Только латинские буквы, цифры и дефис'

/** What speaks against a name for a club's site, or null. Without a name the club has no site of its own. */
export function validateSubdomain(name: string): string | null {
  if (!name) return null
  if (name.length < 3) return 'Минимум 3 символа'
  if (name.length > 32) return 'Максимум 32 символа'
  if (!SUBDOMAIN.test(name)) return ONLY_LATIN
  return RESERVED_SUBDOMAINS.includes(name) ? 'Зарезервированное имя' : null
}

/** As it is being typed: what can't stand in a name never appears. */
export const cleanSubdomain = (typed: string) => typed.toLowerCase().replace(/[^a-z0-9-]/g, '')
