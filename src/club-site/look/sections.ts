import { CLUB_APP_TABS } from '@/club-app/tabs.ts'
import { pickTabs } from '@/core/panel/tabs.ts'

/** What a club's sidebar offers, and where its buttons may lead. */
export const DESKTOP_SECTIONS = pickTabs(CLUB_APP_TABS, [
  'home',
  'tournaments',
  'results',
  'rating',
  'profile',
  'about',
])
