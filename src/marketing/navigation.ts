import { Armchair, DoorOpen, Home, type LucideIcon, Send, Timer, TrendingUp, Tv } from 'lucide-react'
import type { NavigationItem } from '@/core/shell/navigation.ts'
import { signInAddress } from '@/core/sign-in/next-page.ts'

/** Opens an account, and then the form for a club. Whoever has a club of his own goes on to its panel. */
export const FOUND_CLUB = signInAddress('/club-admin?found=club', 'register')

interface FeatureEntry {
  slug: string
  label: string
  icon: LucideIcon
}

/** In the order in which one leads to the next. */
export const FEATURE_PAGES: readonly [FeatureEntry, ...FeatureEntry[]] = [
  { slug: 'timer', label: 'Таймер', icon: Timer },
  { slug: 'seating', label: 'Рассадка', icon: Armchair },
  { slug: 'lobby', label: 'Лобби', icon: DoorOpen },
  { slug: 'rating', label: 'Рейтинг RPS', icon: TrendingUp },
  { slug: 'miniapp', label: 'Mini App', icon: Send },
  { slug: 'external-screen', label: 'Внешний экран', icon: Tv },
]

export const featureAddress = (slug: string) => `/features/${slug}`

export const PLATFORM_NAV_LINKS: NavigationItem[] = [{ title: 'nav.home', url: '/', icon: Home }]

export const FEATURE_NAV_LINKS = FEATURE_PAGES.map(({ slug, label, icon }) => ({
  title: label,
  // The screen in the hall is told of with the timer that it shows.
  url: featureAddress(slug === 'external-screen' ? 'timer' : slug),
  icon,
}))

export const FEATURE_LINKS = FEATURE_PAGES.filter(({ slug }) => slug !== 'external-screen').map(
  ({ slug, label, icon }) => ({
    label: slug === 'rating' ? 'Рейтинг' : label,
    href: featureAddress(slug),
    icon,
  }),
)
