/**
 * The product's own screens, as `backend/demo/take-pictures.ts` takes them from it. What is run at a desk as well as
 * on a phone has a picture of both.
 */
export const MARKETING_SCREENSHOTS = {
  'timer-fullscreen-live': 'wide',
  'timer-fullscreen-break': 'wide',
  'external-timer-themed': 'wide',
  'tournament-management': 'both',
  'seating-management': 'both',
  'table-balancing': 'both',
  'blind-structure': 'both',
  'prize-distribution': 'both',
  'push-notifications-players': 'both',
  'push-notifications-admin': 'both',
  'telegram-integration': 'both',
  'telegram-mini-app': 'both',
  'tournament-templates': 'both',
  'pwa-home': 'phone',
  'pwa-tournaments': 'phone',
  'pwa-profile': 'phone',
  'pwa-rating': 'phone',
  'pwa-results': 'phone',
  'pwa-leaderboard': 'phone',
  'pwa-community': 'phone',
  'club-website-combined': 'wide',
  'club-rating-admin': 'both',
  'admin-pwa-settings': 'both',
} as const

export type ScreenshotName = keyof typeof MARKETING_SCREENSHOTS

/** In CSS pixels; the pictures keep these proportions. */
export const SCREENS = {
  wide: { width: 1280, height: 800 },
  phone: { width: 390, height: 844 },
}
