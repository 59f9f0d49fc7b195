import { toTypedDomain } from '@/core/site/domain-name.ts'
import type { Site } from '@/core/site/site.ts'
import { getClubAddresses, getSiteAddress } from '@/core/site/site-mode.ts'

interface AddressedClub {
  subdomain: string | null
  custom_domain: string | null
}

type Origin = Pick<Location, 'hostname' | 'port' | 'origin'>

/** Where the club's own site is found, or null as long as it has no name of its own. */
export function findClubAddress(
  { custom_domain, subdomain }: AddressedClub,
  seenFrom: Pick<Location, 'hostname' | 'port'>,
): string | null {
  if (custom_domain) return `https://${toTypedDomain(custom_domain)}`
  return subdomain ? (getClubAddresses(subdomain, seenFrom).at(-1) ?? null) : null
}

/** Its own site or, while it has none, its page on the platform. */
export const getClubPageAddress = (club: AddressedClub & { id: string }, seenFrom: Origin) =>
  findClubAddress(club, seenFrom) ??
  new URL(getSiteAddress('platform', `/club/${club.id}`, seenFrom), seenFrom.origin).href

/** Where a link leads to the club: on this site or, where that has no page for clubs, on the club's own. */
export function findClubPage({ hasScreen }: Site, club: AddressedClub & { id: string }, seenFrom: Origin) {
  const page = `/club/${club.id}`
  return hasScreen(page) ? page : getClubPageAddress(club, seenFrom)
}
