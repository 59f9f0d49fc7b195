import { lazy } from 'react'
import type { AppRoute, SiteKind } from '@/core/site/site.ts'

const EVERYWHERE: SiteKind[] = ['platform', 'aggregator', 'club']

/** Every address of the application. A new screen is one row here, and navigation to it appears by itself. */
export const ROUTES: AppRoute[] = [
  { path: '/auth', Screen: lazy(() => import('@/core/sign-in/AuthPage.tsx')), sites: EVERYWHERE },
  {
    path: '/reset-password',
    Screen: lazy(() => import('@/core/sign-in/ResetPasswordPage.tsx')),
    sites: EVERYWHERE,
  },
  {
    path: '/vk-callback',
    Screen: lazy(() => import('@/core/sign-in/VkCallbackPage.tsx')),
    sites: EVERYWHERE,
  },
  { path: '/terms', Screen: lazy(() => import('./legal/TermsPage.tsx')), sites: EVERYWHERE },
  { path: '/privacy', Screen: lazy(() => import('./legal/PrivacyPage.tsx')), sites: EVERYWHERE },

  {
    path: '/',
    Screen: lazy(() => import('./home/PlatformHome.tsx')),
    sites: ['platform'],
    isFullScreen: true,
  },
  {
    path: '/profile',
    Screen: lazy(() => import('@/profile/ProfilePage.tsx')),
    sites: ['platform', 'aggregator'],
    access: 'player',
  },
  {
    path: '/player/:id',
    Screen: lazy(() => import('@/profile/public/PublicPlayerProfile.tsx')),
    sites: ['platform', 'aggregator'],
  },
  {
    path: '/vovivudu',
    Screen: lazy(() => import('@/tournament/director/TournamentVovivuduPage.tsx')),
    sites: ['platform'],
    access: 'administrator',
    isFullScreen: true,
  },
  {
    path: '/club-admin',
    Screen: lazy(() => import('@/club-admin/ClubAdminRoute.tsx')),
    sites: ['platform'],
    isFullScreen: true,
  },
  {
    path: '/external-timer',
    Screen: lazy(() => import('@/tournament/clock/external/ExternalTimerPage.tsx')),
    sites: ['platform'],
    isFullScreen: true,
  },

  { path: '/', Screen: lazy(() => import('@/portal/home/PortalHome.tsx')), sites: ['aggregator'] },
]
