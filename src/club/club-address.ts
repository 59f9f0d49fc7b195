import { toTypedDomain } from '@/core/site/domain-name.ts'
import { getClubAddresses } from '@/core/site/site-mode.ts'

interface AddressedClub {
  subdomain: string | null
  custom_domain: string | null
}

/** Where the club's own site is found, or null as long as it has no name of its own. */
export function findClubAddress(
  { custom_domain, subdomain }: AddressedClub,
  seenFrom?: Pick<Location, 'hostname' | 'port'>,
): string | null {
  if (custom_domain) return `https://${toTypedDomain(custom_domain)}`
  return subdomain ? (getClubAddresses(subdomain, seenFrom).at(-1) ?? null) : null
}

/** The same, and before that its page here: there is always an address to hand out. */
export const getClubPageAddress = (club: AddressedClub & { id: string }) =>
  findClubAddress(club) ?? `${location.origin}/club/${club.id}`
