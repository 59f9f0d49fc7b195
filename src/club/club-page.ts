import type { Site } from '@/core/site/site.ts'
import { getClubAddresses } from '@/core/site/site-mode.ts'

/** Where a club presents itself: on this site or, where that has no page for clubs, on its own. */
export function findClubPage({ hasScreen }: Site, club: { id: string; subdomain: string | null }) {
  const page = `/club/${club.id}`
  if (hasScreen(page)) return page
  return club.subdomain ? getClubAddresses(club.subdomain)[0] : undefined
}
