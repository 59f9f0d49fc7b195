import { hasClubRole } from '../session/club-role.ts'
import { readOwnClubs } from '../session/own-clubs.ts'
import { fetchUserProfile } from '../session/user-profile.ts'
import type { Site } from '../site/site.ts'
import { pathOf } from './next-page.ts'

export const clubPage = (clubId: string | null | undefined) => clubId && `/club/${clubId}`

export const CLUB_PANEL = '/club-admin'

/**
 * Where somebody goes on who is signed in: to the page that he came for or, if there was none, to the club that he
 * runs, the console, the club that he plays in, his own profile. Other sites than the platform begin at their front
 * page.
 */
export async function homeAfterSignIn({ hasScreen }: Site, accountId: string, wanted?: string | null) {
  if (wanted && hasScreen(pathOf(wanted))) return wanted
  if (!hasScreen(CLUB_PANEL)) return '/'
  const [[club], profile] = await Promise.all([
    readOwnClubs().catch(() => []),
    fetchUserProfile(accountId).catch(() => null),
  ])
  const pages = [
    hasClubRole(club?.role, 'vovivudu') && CLUB_PANEL,
    profile?.user_role === 'admin' && '/admin',
    clubPage(club?.id),
    '/profile',
  ]
  return pages.find((page) => page && hasScreen(page)) || '/'
}
