import type { ClubRecord } from '@/club/club.ts'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import type { TabEntry } from '@/core/panel/tabs.ts'

export type ClubAppTab =
  | 'home'
  | 'tournaments'
  | 'results'
  | 'rating'
  | 'profile'
  | 'about'
  | 'contacts'
  /** Only where one app shows all clubs. */
  | 'qa'
  | 'poker'

/** What every tab gets. No screen asks where it is shown: on a club's page, on its own host, or in Telegram. */
export interface ClubAppScope {
  /** Whose app it is; null where one app shows all clubs. */
  club: ClubRecord | null
  openTab: OpenTab<TabEntry<ClubAppTab>>
}
