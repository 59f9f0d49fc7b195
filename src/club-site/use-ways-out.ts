import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { getOwnAddress, getSiteAddress } from '@/core/site/site-mode.ts'

const PANEL = '/club-admin'

/** Where a club's pages lead to beyond the club, also from a host of its own. */
export function useWaysOut() {
  const { mode, isClubSite, hasScreen } = useSite()
  return {
    site: {
      label: platformName(),
      address: isClubSite ? getSiteAddress(mode) : getOwnAddress('/'),
    },
    panel: hasScreen(PANEL) ? PANEL : getSiteAddress('platform', PANEL),
  }
}
