import { isInstalledApp } from '@/core/device/installation.ts'
import { getClubSubdomain, getCustomDomain } from '@/core/site/site-mode.ts'

/** The club that was last open here. */
export const LAST_CLUB = 'last_club_id'

/** An installed app that starts at the front page opens that club instead. Links within the app are not redirected. */
export function beginWithLastClub() {
  if (
    location.pathname !== '/' ||
    !isInstalledApp() ||
    getClubSubdomain(location) ||
    getCustomDomain(location)
  )
    return
  const club = localStorage.getItem(LAST_CLUB)
  if (club) history.replaceState(null, '', `/club/${encodeURIComponent(club)}`)
}
