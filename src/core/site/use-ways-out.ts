import { getOwnAddress } from './own-address.ts'
import { siteName } from './platform-name.ts'
import { useSite } from './site.ts'
import { getSiteAddress } from './site-mode.ts'

/** Where pages lead to beyond the site, also from a club's own host: the panel of this club, or of the last one. */
export function useWaysOut(clubId?: string) {
  const { mode, isClubSite, hasScreen } = useSite()
  const panel = clubId ? `/club-admin?club=${clubId}` : '/club-admin'
  return {
    site: {
      label: siteName(),
      address: isClubSite ? getSiteAddress(mode, '/', location) : getOwnAddress('/'),
    },
    panel: hasScreen('/club-admin') ? panel : getSiteAddress('platform', panel, location),
  }
}
