import { lazyScreen } from '@/core/site/lazy-screen.tsx'
import type { AppRoute, SiteKind } from '@/core/site/site.ts'

const PLATFORM: SiteKind[] = ['platform']
const PORTAL: SiteKind[] = ['aggregator']
const BOTH: SiteKind[] = ['platform', 'aggregator']
const EVERYWHERE: SiteKind[] = ['platform', 'aggregator', 'club']

const TelegramMiniApp = lazyScreen(() => import('@/telegram/TelegramMiniApp.tsx'))

/** Every address of the application, with the sites that have it and who may open it. */
export const ROUTES: AppRoute[] = [
  { path: '/auth', Screen: lazyScreen(() => import('@/core/sign-in/AuthPage.tsx')), sites: EVERYWHERE },
  {
    path: '/reset-password',
    Screen: lazyScreen(() => import('@/core/sign-in/ResetPasswordPage.tsx')),
    sites: EVERYWHERE,
  },
  {
    path: '/vk-callback',
    Screen: lazyScreen(() => import('@/core/sign-in/vouched/VkCallbackPage.tsx')),
    sites: EVERYWHERE,
  },
  { path: '/terms', Screen: lazyScreen(() => import('@/marketing/legal/TermsPage.tsx')), sites: EVERYWHERE },
  {
    path: '/privacy',
    Screen: lazyScreen(() => import('@/marketing/legal/PrivacyPage.tsx')),
    sites: EVERYWHERE,
  },

  {
    path: '/profile',
    Screen: lazyScreen(() => import('@/profile/ProfilePage.tsx')),
    sites: EVERYWHERE,
    access: 'player',
  },
  {
    path: '/player/:id',
    Screen: lazyScreen(() => import('@/profile/public/PublicPlayerProfile.tsx')),
    sites: EVERYWHERE,
  },
  {
    path: '/club/:clubId',
    Screen: lazyScreen(() => import('@/club-site/ClubMobileSite.tsx')),
    sites: BOTH,
    isFullScreen: true,
  },
  {
    path: '/bot-check',
    Screen: lazyScreen(() => import('@/admin/telegram/BotSetupPage.tsx')),
    sites: BOTH,
    isFullScreen: true,
  },

  {
    path: '/',
    Screen: lazyScreen(() => import('@/marketing/PlatformLanding.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/features/:slug?',
    Screen: lazyScreen(() => import('@/marketing/FeaturePage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/download',
    Screen: lazyScreen(() => import('@/marketing/download/DownloadPage.tsx')),
    sites: PLATFORM,
  },
  {
    path: '/vovivudu',
    Screen: lazyScreen(() => import('@/tournament/director/TournamentVovivuduPage.tsx')),
    sites: PLATFORM,
    access: 'administrator',
    isFullScreen: true,
  },
  {
    path: '/admin',
    Screen: lazyScreen(() => import('@/admin/AdminPage.tsx')),
    sites: PLATFORM,
    access: 'administrator',
    isFullScreen: true,
  },
  {
    path: '/club-admin',
    Screen: lazyScreen(() => import('@/club-admin/ClubAdminRoute.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/external-timer',
    Screen: lazyScreen(() => import('@/tournament/clock/external/ExternalTimerPage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/invitation/:id',
    Screen: lazyScreen(() => import('@/cms/invitations/InvitationCardPage.tsx')),
    sites: PLATFORM,
  },
  { path: '/telegram', Screen: TelegramMiniApp, sites: PLATFORM, isFullScreen: true },
  { path: '/telegram-mini-app', Screen: TelegramMiniApp, sites: PLATFORM, isFullScreen: true },
  {
    path: '/telegram-club',
    Screen: lazyScreen(() => import('@/telegram/TelegramClubApp.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/t/:clubId',
    Screen: lazyScreen(() => import('@/telegram/ClubTelegramRedirect.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/poker-demo',
    Screen: lazyScreen(() => import('@/poker/client/PokerDemoPage.tsx')),
    sites: PLATFORM,
  },
  {
    path: '/online-poker',
    Screen: lazyScreen(() => import('@/poker/tournaments/lobby/OnlinePoker.tsx')),
    sites: PLATFORM,
  },
  {
    path: '/table/:tableId',
    Screen: lazyScreen(() => import('@/poker/tournaments/TablePage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },
  {
    path: '/tournament/:tournamentId/table/:tableId',
    Screen: lazyScreen(() => import('@/poker/tournaments/TablePage.tsx')),
    sites: PLATFORM,
    isFullScreen: true,
  },

  { path: '/', Screen: lazyScreen(() => import('@/portal/home/PortalHome.tsx')), sites: PORTAL },
  {
    path: '/tournaments',
    Screen: lazyScreen(() => import('@/portal/tournaments/TournamentsPage.tsx')),
    sites: PORTAL,
  },
  { path: '/rating', Screen: lazyScreen(() => import('@/portal/rating/RatingPage.tsx')), sites: PORTAL },
  {
    path: '/cross-rating',
    Screen: lazyScreen(() => import('@/portal/cross-rating/CrossRatingPage.tsx')),
    sites: PORTAL,
  },
  {
    path: '/cross-profile',
    Screen: lazyScreen(() => import('@/portal/cross-profile/CrossProfilePage.tsx')),
    sites: PORTAL,
  },
  { path: '/clans', Screen: lazyScreen(() => import('@/portal/clubs/Clans.tsx')), sites: PORTAL },
  {
    path: '/calendar',
    Screen: lazyScreen(() => import('@/portal/calendar/CalendarPage.tsx')),
    sites: PORTAL,
  },
  { path: '/map', Screen: lazyScreen(() => import('@/portal/map/ClubMapPage.tsx')), sites: PORTAL },
  { path: '/about', Screen: lazyScreen(() => import('@/portal/about/AboutPage.tsx')), sites: PORTAL },
  { path: '/blog', Screen: lazyScreen(() => import('@/portal/blog/Blog.tsx')), sites: PORTAL },
  { path: '/gallery', Screen: lazyScreen(() => import('@/portal/gallery/GalleryPage.tsx')), sites: PORTAL },
]
