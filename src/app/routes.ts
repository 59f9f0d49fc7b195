/*
 * Joins the rows of `ADDRESSES` to the screens they name, giving the route table that site.ts
 * reads. Each `screen` name picks a lazily loaded component from `SCREENS`, and `ROUTES` adds it
 * to its row as `Screen`. From there `openSite` filters the rows by site and matches paths against
 * them, and `fetchFirstScreen` calls `Screen.fetch()` for the row that fits the address of the
 * page load.
 */
import { type LazyScreen, lazyScreen } from '@/core/site/lazy-screen.tsx'
import type { AppRoute } from '@/core/site/site.ts'
import { ADDRESSES } from './addresses.ts'

/**
 * Its keys come from the `screen` values in `ADDRESSES`, so where those are literal types, a new
 * address without an entry here fails the type check. Each `import()` stays inside its own arrow
 * function, so loading this table requests no screen's code. It also lets a screen import
 * something that leads back here: the ring test on files counts only `from` imports.
 */
const SCREENS: Record<(typeof ADDRESSES)[number]['screen'], LazyScreen> = {
  AuthPage: lazyScreen(() => import('@/core/sign-in/AuthPage.tsx')),
  ResetPasswordPage: lazyScreen(() => import('@/core/sign-in/ResetPasswordPage.tsx')),
  VkCallbackPage: lazyScreen(() => import('@/core/sign-in/vouched/VkCallbackPage.tsx')),
  TermsPage: lazyScreen(() => import('@/marketing/legal/TermsPage.tsx')),
  PrivacyPage: lazyScreen(() => import('@/marketing/legal/PrivacyPage.tsx')),
  ProfilePage: lazyScreen(() => import('@/profile/ProfilePage.tsx')),
  PublicPlayerProfile: lazyScreen(() => import('@/profile/public/PublicPlayerProfile.tsx')),
  ClubMobileSite: lazyScreen(() => import('@/club-site/ClubMobileSite.tsx')),
  BotSetupPage: lazyScreen(() => import('@/admin/telegram/BotSetupPage.tsx')),
  PlatformLanding: lazyScreen(() => import('@/marketing/PlatformLanding.tsx')),
  FeaturePage: lazyScreen(() => import('@/marketing/FeaturePage.tsx')),
  DownloadPage: lazyScreen(() => import('@/marketing/download/DownloadPage.tsx')),
  TournamentVovivuduPage: lazyScreen(() => import('@/tournament/director/TournamentVovivuduPage.tsx')),
  AdminPage: lazyScreen(() => import('@/admin/AdminPage.tsx')),
  ClubAdminRoute: lazyScreen(() => import('@/club-admin/ClubAdminRoute.tsx')),
  ExternalTimerPage: lazyScreen(() => import('@/tournament/clock/external/ExternalTimerPage.tsx')),
  InvitationCardPage: lazyScreen(() => import('@/cms/invitations/InvitationCardPage.tsx')),
  TelegramMiniApp: lazyScreen(() => import('@/telegram/TelegramMiniApp.tsx')),
  TelegramClubApp: lazyScreen(() => import('@/telegram/TelegramClubApp.tsx')),
  ClubTelegramRedirect: lazyScreen(() => import('@/telegram/ClubTelegramRedirect.tsx')),
  PokerDemoPage: lazyScreen(() => import('@/poker/client/PokerDemoPage.tsx')),
  OnlinePoker: lazyScreen(() => import('@/poker/tournaments/lobby/OnlinePoker.tsx')),
  TablePage: lazyScreen(() => import('@/poker/tournaments/TablePage.tsx')),
  PortalHome: lazyScreen(() => import('@/portal/home/PortalHome.tsx')),
  TournamentsPage: lazyScreen(() => import('@/portal/tournaments/TournamentsPage.tsx')),
  RatingPage: lazyScreen(() => import('@/portal/rating/RatingPage.tsx')),
  CrossRatingPage: lazyScreen(() => import('@/portal/cross-rating/CrossRatingPage.tsx')),
  CrossProfilePage: lazyScreen(() => import('@/portal/cross-profile/CrossProfilePage.tsx')),
  Clans: lazyScreen(() => import('@/portal/clubs/Clans.tsx')),
  CalendarPage: lazyScreen(() => import('@/portal/calendar/CalendarPage.tsx')),
  ClubMapPage: lazyScreen(() => import('@/portal/map/ClubMapPage.tsx')),
  AboutPage: lazyScreen(() => import('@/portal/about/AboutPage.tsx')),
  Blog: lazyScreen(() => import('@/portal/blog/Blog.tsx')),
  GalleryPage: lazyScreen(() => import('@/portal/gallery/GalleryPage.tsx')),
}

/**
 * Keeps the order of `ADDRESSES`, and that order matters: `openSite` takes the first row whose
 * path matches. With `/a/:id` placed before `/a/new`, the address `/a/new` would open the screen
 * of `/a/:id`.
 */
export const ROUTES: AppRoute[] = ADDRESSES.map((address) => ({
  ...address,
  Screen: SCREENS[address.screen],
}))
