/*
 * Holds the site's navigation as plain data, keyed by site mode where the modes differ. The
 * sidebar and the phone's bars read these lists and decide for themselves which entries a visitor
 * may open, so an entry here grants nothing.
 */
import {
  Building2,
  CalendarDays,
  Home,
  Images,
  Info,
  type LucideIcon,
  MapPin,
  Newspaper,
  Settings,
  Timer,
  Trophy,
  Users,
} from 'lucide-react'
import type { SiteMode } from '../site/site-mode.ts'
import type { Texts } from '../texts/texts.ts'

export interface NavigationItem {
  /**
   * Bound to the keys of the `nav` texts, so a title without a text fails type checking.
   */
  title: `nav.${keyof Texts['nav']}`
  url: string
  icon: LucideIcon
}

const HOME: NavigationItem = { title: 'nav.home', url: '/', icon: Home }

/**
 * Exported by itself because the phone header shows it next to the admin entries, whatever the
 * mode.
 */
export const CLUB_ADMIN: NavigationItem = { title: 'nav.clubAdmin', url: '/club-admin', icon: Building2 }

/** Where people go most. The phone's bar takes the first four. */
export const MAIN_ITEMS: Record<SiteMode, NavigationItem[]> = {
  aggregator: [
    HOME,
    { title: 'nav.tournaments', url: '/tournaments', icon: CalendarDays },
    { title: 'nav.crossRating', url: '/cross-rating', icon: Trophy },
    { title: 'nav.clubs', url: '/clans', icon: Users },
    { title: 'nav.map', url: '/map', icon: MapPin },
  ],
  platform: [HOME, CLUB_ADMIN],
}

/**
 * An empty list leaves the sidebar without this group.
 */
export const CONTENT_ITEMS: Record<SiteMode, NavigationItem[]> = {
  aggregator: [
    { title: 'nav.about', url: '/about', icon: Info },
    { title: 'nav.gallery', url: '/gallery', icon: Images },
    { title: 'nav.blog', url: '/blog', icon: Newspaper },
  ],
  platform: [],
}

/** Who opens them is said by their routes. */
export const ADMIN_ITEMS: NavigationItem[] = [
  { title: 'nav.vovivudu', url: '/vovivudu', icon: Timer },
  { title: 'nav.admin', url: '/admin', icon: Settings },
]
