import type { SiteMode } from '../site-mode.ts'

const FULL_SCREEN_ROUTE_PREFIXES = [
  '/vovivudu',
  '/admin',
  '/club-admin',
  '/club/',
  '/external-timer',
  '/telegram',
  '/telegram-mini-app',
  '/table/',
  '/bot-check',
]

/** Screens that bring a layout of their own; the platform's public pages do so as well. */
export const isFullScreen = (path: string, mode: SiteMode) =>
  FULL_SCREEN_ROUTE_PREFIXES.some((prefix) => path.startsWith(prefix)) ||
  /^\/tournament\/[^/]+\/table\/[^/]+\/?$/.test(path) ||
  (mode === 'platform' && (path === '/' || path.startsWith('/features/')))
