import { isInstalledApp } from '@/core/device/installation.ts'
import { getClubSubdomain, getCustomDomain } from '@/core/site/site-mode.ts'

/** The club that was last open here. */
export const LAST_CLUB = 'last_club_id'

const wasReloaded = () =>
  performance
    .getEntriesByType('navigation')
    .some((opened) => (opened as PerformanceNavigationTiming).type === 'reload')

/** Whoever comes from a page of this site, or loads the front page again, wants that; a link opens what it names there. */
const isStart = () =>
  location.pathname === '/' &&
  !wasReloaded() &&
  !document.referrer.startsWith(location.origin) &&
  /^(\?mode=\w+)?$/.test(location.search)

/** An installed app that starts at the front page opens that club instead. */
export function beginWithLastClub() {
  if (!isStart() || !isInstalledApp() || getClubSubdomain(location) || getCustomDomain(location)) return
  const club = localStorage.getItem(LAST_CLUB)
  if (club) history.replaceState(null, '', `/club/${encodeURIComponent(club)}${location.search}`)
}
