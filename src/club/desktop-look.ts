import { safeLink } from '@/ui/text/safe-link.ts'
import type { ClubContent } from './content.ts'

/** An object that is stored as text; a text that is none says nothing. */
export const readRecord = <Value>(text: string): Record<string, Value> => {
  try {
    const value = JSON.parse(text)
    return value && typeof value === 'object' ? value : {}
  } catch {
    return {}
  }
}

/** What holds for each key while nothing is stored. The title and the accent colour are then those of the club. */
export const DESKTOP_DEFAULTS = {
  desktop_hero_title: '',
  desktop_hero_subtitle: 'Добро пожаловать в покерный клуб',
  desktop_hero_banner: '',
  desktop_hero_layout: 'left',
  desktop_hero_style: 'premium',
  desktop_show_welcome: 'true',
  desktop_show_stats: 'true',
  desktop_show_live_badge: 'true',
  desktop_show_metric_grid: 'true',
  desktop_cta_primary_label: 'Турниры',
  desktop_cta_primary_tab: 'tournaments',
  desktop_cta_secondary_label: 'Рейтинг',
  desktop_cta_secondary_tab: 'rating',
  desktop_accent_color: '',
  desktop_bg_style: 'default',
  desktop_bg_gradient: 'linear-gradient(135deg, #0a0a0a 0%, #1a1a2e 50%, #0a0a0a 100%)',
  desktop_custom_font: '',
  desktop_sidebar_default: 'open',
  desktop_sidebar_theme: 'default',
  desktop_visible_sections: '{}',
  desktop_nav_labels: '{}',
  desktop_social_telegram: '',
  desktop_social_vk: '',
  desktop_social_website: '',
}

export type DesktopKey = keyof typeof DESKTOP_DEFAULTS

/** How a club's page looks on wide screens: what its staff have set, and what holds where they have set nothing. */
export function readDesktopLook(
  getByKey: ClubContent['getByKey'],
  club: { name: string; primary_color: string | null },
) {
  const text = (key: DesktopKey) => getByKey('desktop', key)?.content_value || DESKTOP_DEFAULTS[key]
  const isOn = (key: DesktopKey) => text(key) !== 'false'
  return {
    showWelcome: isOn('desktop_show_welcome'),
    heroTitle: text('desktop_hero_title') || club.name,
    heroSubtitle: text('desktop_hero_subtitle'),
    heroBannerUrl: safeLink(text('desktop_hero_banner'), globalThis.location?.href),
    heroStyle: text('desktop_hero_style'),
    heroLayout: text('desktop_hero_layout'),
    startsOpen: text('desktop_sidebar_default') === 'open',
    sidebarTheme: text('desktop_sidebar_theme'),
    /** A tab that isn't named is shown. */
    visibleSections: readRecord<boolean>(text('desktop_visible_sections')),
    navLabels: readRecord<string>(text('desktop_nav_labels')),
    accentColor: text('desktop_accent_color') || (club.primary_color ?? ''),
    bgStyle: text('desktop_bg_style'),
    bgGradient: text('desktop_bg_gradient'),
    customFont: text('desktop_custom_font'),
    showLiveBadge: isOn('desktop_show_live_badge'),
    showMetricGrid: isOn('desktop_show_metric_grid'),
    social: {
      telegram: text('desktop_social_telegram'),
      vk: text('desktop_social_vk'),
      website: text('desktop_social_website'),
    },
  }
}

export type DesktopLook = ReturnType<typeof readDesktopLook>

/** Only gradients that can do nothing else. */
export const isGradient = (text: string) => /^(linear|radial|conic)-gradient\([^;{}]*\)$/i.test(text.trim())
