import { safeLink } from '@/ui/safe-link.ts'
import type { ClubContent } from './content.ts'

const record = <Value>(text: string | undefined): Record<string, Value> => {
  try {
    const value = JSON.parse(text || '{}')
    return value && typeof value === 'object' ? value : {}
  } catch {
    return {}
  }
}

/** How a club's page looks on wide screens: what its staff have set, and what holds where they have set nothing. */
export function readDesktopLook(
  getByKey: ClubContent['getByKey'],
  club: { name: string; primary_color: string | null },
) {
  const text = (key: string, fallback = '') =>
    getByKey('desktop', `desktop_${key}`)?.content_value || fallback
  return {
    heroTitle: text('hero_title', club.name),
    heroSubtitle: text('hero_subtitle', 'Добро пожаловать в покерный клуб'),
    heroBannerUrl: safeLink(text('hero_banner'), globalThis.location?.href),
    heroStyle: text('hero_style', 'premium'),
    startsOpen: text('sidebar_default', 'open') === 'open',
    /** A tab that isn't named is shown. */
    visibleSections: record<boolean>(text('visible_sections')),
    navLabels: record<string>(text('nav_labels')),
    accentColor: text('accent_color', club.primary_color ?? ''),
    bgStyle: text('bg_style', 'default'),
    bgGradient: text('bg_gradient'),
    customFont: text('custom_font'),
    showWelcome: text('show_welcome') !== 'false',
    showStats: text('show_stats') !== 'false',
    showLiveBadge: text('show_live_badge') !== 'false',
    showMetricGrid: text('show_metric_grid') !== 'false',
    social: {
      telegram: text('social_telegram'),
      vk: text('social_vk'),
      website: text('social_website'),
    },
  }
}

export type DesktopLook = ReturnType<typeof readDesktopLook>

/** The page's own background, or none: only gradients and pictures that can do nothing else. */
export function backgroundOf({ bgStyle, bgGradient, heroBannerUrl }: DesktopLook): string | undefined {
  if (bgStyle === 'gradient' && /^(linear|radial|conic)-gradient\([^;{}]*\)$/i.test(bgGradient))
    return bgGradient
  if (bgStyle === 'image' && heroBannerUrl)
    return `url(${JSON.stringify(heroBannerUrl)}) center / cover fixed`
  return undefined
}
