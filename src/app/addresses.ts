/*
 * Holds the routes as plain data: a path pattern, the name of a screen, the sites that have it
 * and, where needed, the access and the full-screen mark. A reader has to narrow the list by site
 * before it matches a path, because '/' stands here twice, as PlatformLanding and as PortalHome.
 * `as const satisfies` checks each entry against `Address` and still keeps the literal paths and
 * names for the types of other modules. Screens are named by strings and the import is of types
 * alone, so reading the list loads no screen.
 */
import type { Address, SiteKind } from '@/core/site/site.ts'

/**
 * On other sites these paths have no entry. For /club-admin, `isForPlatform` then answers true and
 * the visitor is led on to the platform.
 */
const PLATFORM: SiteKind[] = ['platform']
/**
 * The value to compare with is 'aggregator'; the word portal occurs only in the constant's name.
 */
const PORTAL: SiteKind[] = ['aggregator']
/**
 * A club's host has no entry for /club/:clubId: there `isForPlatform` sends the id of another club
 * to the platform and leaves its own where it is.
 */
const BOTH: SiteKind[] = ['platform', 'aggregator']
/**
 * The type checks that each member is a valid kind, not that the list is complete, so a new kind
 * of site has to be added by hand.
 */
const EVERYWHERE: SiteKind[] = ['platform', 'aggregator', 'club']

/** Every address of the application, with the sites that have it and who may open it. The server reads it, too. */
export const ADDRESSES = [
  { path: '/auth', screen: 'AuthPage', sites: EVERYWHERE },
  { path: '/reset-password', screen: 'ResetPasswordPage', sites: EVERYWHERE },
  { path: '/vk-callback', screen: 'VkCallbackPage', sites: EVERYWHERE },
  { path: '/terms', screen: 'TermsPage', sites: EVERYWHERE },
  { path: '/privacy', screen: 'PrivacyPage', sites: EVERYWHERE },
  { path: '/profile', screen: 'ProfilePage', sites: EVERYWHERE, access: 'player' },
  { path: '/player/:id', screen: 'PublicPlayerProfile', sites: EVERYWHERE },
  { path: '/club/:clubId', screen: 'ClubMobileSite', sites: BOTH, isFullScreen: true },
  { path: '/bot-check', screen: 'BotSetupPage', sites: BOTH, isFullScreen: true },
  { path: '/', screen: 'PlatformLanding', sites: PLATFORM, isFullScreen: true },
  { path: '/features/:slug?', screen: 'FeaturePage', sites: PLATFORM, isFullScreen: true },
  { path: '/download', screen: 'DownloadPage', sites: PLATFORM },
  {
    path: '/vovivudu',
    screen: 'TournamentVovivuduPage',
    sites: PLATFORM,
    access: 'administrator',
    isFullScreen: true,
  },
  { path: '/admin', screen: 'AdminPage', sites: PLATFORM, access: 'administrator', isFullScreen: true },
  { path: '/club-admin', screen: 'ClubAdminRoute', sites: PLATFORM, isFullScreen: true },
  { path: '/external-timer', screen: 'ExternalTimerPage', sites: PLATFORM, isFullScreen: true },
  { path: '/invitation/:id', screen: 'InvitationCardPage', sites: PLATFORM },
  { path: '/telegram', screen: 'TelegramMiniApp', sites: PLATFORM, isFullScreen: true },
  { path: '/telegram-mini-app', screen: 'TelegramMiniApp', sites: PLATFORM, isFullScreen: true },
  { path: '/telegram-club', screen: 'TelegramClubApp', sites: PLATFORM, isFullScreen: true },
  { path: '/t/:clubId', screen: 'ClubTelegramRedirect', sites: PLATFORM, isFullScreen: true },
  { path: '/poker-demo', screen: 'PokerDemoPage', sites: PLATFORM },
  { path: '/online-poker', screen: 'OnlinePoker', sites: PLATFORM },
  { path: '/table/:tableId', screen: 'TablePage', sites: PLATFORM, isFullScreen: true },
  {
    path: '/tournament/:tournamentId/table/:tableId',
    screen: 'TablePage',
    sites: PLATFORM,
    isFullScreen: true,
  },
  { path: '/', screen: 'PortalHome', sites: PORTAL },
  { path: '/tournaments', screen: 'TournamentsPage', sites: PORTAL },
  { path: '/rating', screen: 'RatingPage', sites: PORTAL },
  { path: '/cross-rating', screen: 'CrossRatingPage', sites: PORTAL },
  { path: '/cross-profile', screen: 'CrossProfilePage', sites: PORTAL },
  { path: '/clans', screen: 'Clans', sites: PORTAL },
  { path: '/calendar', screen: 'CalendarPage', sites: PORTAL },
  { path: '/map', screen: 'ClubMapPage', sites: PORTAL },
  { path: '/about', screen: 'AboutPage', sites: PORTAL },
  { path: '/blog', screen: 'Blog', sites: PORTAL },
  { path: '/gallery', screen: 'GalleryPage', sites: PORTAL },
] as const satisfies Address[]
