import { lazy } from 'react'
import { type AppRoute, type SiteKind, withScreens } from '@/core/site/site.ts'

type Row = Omit<AppRoute, 'Screen'> & Partial<Pick<AppRoute, 'Screen'>>

const PLATFORM: SiteKind[] = ['platform']
const PORTAL: SiteKind[] = ['aggregator']
const BOTH: SiteKind[] = ['platform', 'aggregator']
const EVERYWHERE: SiteKind[] = ['platform', 'aggregator', 'club']

const TelegramMiniApp = lazy(() => import('@/telegram/TelegramMiniApp.tsx'))

/** Every address of the application. A new screen is one row here, and navigation to it appears by itself. */
const ROWS: Row[] = [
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
  { path: '/terms', Screen: lazy(() => import('@/marketing/legal/TermsPage.tsx')), sites: EVERYWHERE },
  { path: '/privacy', Screen: lazy(() => import('@/marketing/legal/PrivacyPage.tsx')), sites: EVERYWHERE },

  {
    path: '/profile',
    Screen: lazy(() => import('@/profile/ProfilePage.tsx')),
    sites: EVERYWHERE,
    access: 'player',
  },
  {
    path: '/player/:id',
    Screen: lazy(() => import('@/profile/public/PublicPlayerProfile.tsx')),
    sites: EVERYWHERE,
  },
  {
    path: '/club/:clubId',
    Screen: lazy(() => import('@/club-site/ClubMobileSite.tsx')),
    sites: BOTH,
    isFullScreen: true,
  },
  {
    path: '/bot-check',
    Screen: lazy(() => import('@/admin/telegram/BotSetupPage.tsx')),
    sites: BOTH,
    isFullScreen: true,
  },

  {
    path: '/',
    Screen: lazy(() => import('@/marketing/PlatformLanding.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/features/:slug?',
    Screen: lazy(() => import('@/marketing/FeaturePage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/download',
    Screen: lazy(() => import('@/marketing/download/DownloadPage.tsx')),
    sites: PLATFORM,
  },
  {
    path: '/vovivudu',
    Screen: lazy(() => import('@/tournament/director/TournamentVovivuduPage.tsx')),
    sites: PLATFORM,
    access: 'administrator',
    isFullScreen: true,
  },
  {
    path: '/admin',
    Screen: lazy(() => import('@/admin/AdminPage.tsx')),
    sites: PLATFORM,
    access: 'administrator',
    isFullScreen: true,
  },
  {
    path: '/club-admin',
    Screen: lazy(() => import('@/club-admin/ClubAdminRoute.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/external-timer',
    Screen: lazy(() => import('@/tournament/clock/external/ExternalTimerPage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/invitation/:id',
    Screen: lazy(() => import('@/cms/invitations/InvitationCardPage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  { path: '/telegram', Screen: TelegramMiniApp, sites: PLATFORM, isFullScreen: true },
  { path: '/telegram-mini-app', Screen: TelegramMiniApp, sites: PLATFORM, isFullScreen: true },
  {
    path: '/telegram-club',
    Screen: lazy(() => import('@/telegram/TelegramClubApp.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/t/:clubId',
    Screen: lazy(() => import('@/telegram/ClubTelegramRedirect.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/poker-demo',
    Screen: lazy(() => import('@/poker/client/PokerDemoPage.tsx')),
    sites: PLATFORM,
  },
  { path: '/online-poker', sites: PLATFORM, access: 'player' },
  {
    path: '/table/:tableId',
    Screen: lazy(() => import('@/poker/client/TablePage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  { path: '/tournament/:tournamentId/table/:tableId', sites: PLATFORM, isFullScreen: true },

  { path: '/', Screen: lazy(() => import('@/portal/home/PortalHome.tsx')), sites: PORTAL },
  {
    path: '/tournaments',
    Screen: lazy(() => import('@/portal/tournaments/TournamentsPage.tsx')),
    sites: PORTAL,
  },
  { path: '/rating', Screen: lazy(() => import('@/portal/rating/RatingPage.tsx')), sites: PORTAL },
  {
    path: '/cross-rating',
    Screen: lazy(() => import('@/portal/cross-rating/CrossRatingPage.tsx')),
    sites: PORTAL,
  },
  {
    path: '/cross-profile',
    Screen: lazy(() => import('@/portal/cross-profile/CrossProfilePage.tsx')),
    sites: PORTAL,
  },
  { path: '/clans', Screen: lazy(() => import('@/portal/clubs/Clans.tsx')), sites: PORTAL },
  {
    path: '/calendar',
    Screen: lazy(() => import('@/portal/calendar/CalendarPage.tsx')),
    sites: PORTAL,
  },
  { path: '/map', Screen: lazy(() => import('@/portal/map/ClubMapPage.tsx')), sites: PORTAL },
  { path: '/about', Screen: lazy(() => import('@/portal/about/AboutPage.tsx')), sites: PORTAL },
  { path: '/blog', Screen: lazy(() => import('@/portal/blog/Blog.tsx')), sites: PORTAL },
  { path: '/gallery', Screen: lazy(() => import('@/portal/gallery/GalleryPage.tsx')), sites: PORTAL },
]

export const ROUTES: AppRoute[] = withScreens(ROWS)
