import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { TabEntry } from '@/core/panel/tabs.ts'
import type { Club } from './club-context.tsx'

export type ClubAdminTab =
  | 'overview'
  | 'tournaments'
  | 'players'
  | 'leaderboard'
  | 'schedule'
  | 'finance'
  | 'voice'
  | 'ratings'
  | 'analysis'
  | 'rps'
  | 'templates'
  | 'telegram'
  | 'sync'
  | 'export'
  | 'push'
  | 'audit'
  | 'staff'
  | 'content'
  | 'seo'
  | 'legal'
  | 'settings'

/** `openTab.open('tournaments', { tournament: CURRENT_TOURNAMENT })` leads to the one being played, or else the next one. */
export const CURRENT_TOURNAMENT = 'current'

/**
 * What every tab gets. The role and the club's record also come from `useOpenClub`. Tabs about one of the
 * club's tournaments take `ClubTournamentPanel` and are wrapped: `withChosenTournament(lazy(…), heading)`, or
 * `withCommandedTournament` where they act on it.
 */
export interface ClubPanel {
  club: Club
  clubId: string
  /** `openTab.open('tournaments', { tournament: id })` leads to that tournament; tabs find it in `openTab.details`. */
  openTab: OpenTab<TabEntry<ClubAdminTab>>
}
