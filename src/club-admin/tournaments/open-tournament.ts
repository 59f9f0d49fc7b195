import { isUuid } from '@/core/is-uuid.ts'
import { fetchTab } from '@/core/panel/tabs.ts'
import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import { askForTournament } from '@/tournament/director/club/ask-for-tournament.ts'
import { CLUB_DIRECTOR_TABS } from '@/tournament/director/club/tabs.ts'

export const ClubTD = lazyScreen(() => import('@/tournament/director/club/ClubTD.tsx'))

/** Where the address leads straight to a tournament, its screen and what that shows are fetched together. */
export function prepareTournament() {
  const id = new URLSearchParams(location.search).get('tournament')
  if (!isUuid(id)) return
  askForTournament(id)
  return Promise.all([ClubTD.fetch(), fetchTab(CLUB_DIRECTOR_TABS, 'section')])
}
