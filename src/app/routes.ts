import type { ComponentType } from 'react'
import type { SiteMode } from '@/core/site-mode.ts'

export interface AppRoute {
  path: string
  /** The screen's module; its default export is fetched when the route is first opened. */
  load: () => Promise<{ default: ComponentType }>
  /** Also on a club's own host, where every other address shows the club's site. */
  isOnClubSites?: true
}

/** Every address of the application. A new screen is one line here, and navigation to it appears by itself. */
export const routes: Record<'shared' | SiteMode, AppRoute[]> = {
  shared: [
    { path: '/auth', load: () => import('@/core/sign-in/AuthPage.tsx'), isOnClubSites: true },
    {
      path: '/reset-password',
      load: () => import('@/core/sign-in/ResetPasswordPage.tsx'),
      isOnClubSites: true,
    },
    { path: '/vk-callback', load: () => import('@/core/sign-in/VkCallbackPage.tsx'), isOnClubSites: true },
    { path: '/terms', load: () => import('./legal/TermsPage.tsx'), isOnClubSites: true },
    { path: '/privacy', load: () => import('./legal/PrivacyPage.tsx'), isOnClubSites: true },
  ],
  platform: [
    { path: '/', load: () => import('./home/PlatformHome.tsx') },
    { path: '/vovivudu', load: () => import('@/tournament/director/TournamentVovivuduPage.tsx') },
    { path: '/external-timer', load: () => import('@/tournament/clock/external/ExternalTimerPage.tsx') },
  ],
  aggregator: [{ path: '/', load: () => import('./home/PortalHome.tsx') }],
}
