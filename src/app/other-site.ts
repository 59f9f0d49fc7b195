import { matchPath } from 'react-router'
import { isUuid } from '@/core/is-uuid.ts'
import type { SiteKind } from '@/core/site/site.ts'

/**
 * Whether an address that this site has no screen for is meant for the platform. A push names its page without a site, since
 * its reader may have subscribed on any of them.
 */
export function isForPlatform(site: SiteKind, path: string, ownClub?: string): boolean {
  const clubId = matchPath('/club/:clubId', path)?.params.clubId
  // On a club's host all other addresses are its own, also those of the site that was there before.
  if (clubId) return site === 'club' && isUuid(clubId) && clubId !== ownClub
  return site !== 'platform' && matchPath('/club-admin', path) !== null
}
