/** Where the device remembers whose mini app it opened last. */
export const CLUB_OF_MINI_APP = 'telegram_club_id'

export const MINI_APP = '/telegram'

/** The choice of a club stands in the address like everything else that is open. */
export const CLUB_CHOICE = `${MINI_APP}?choose=club`

export const miniAppOf = (clubId: string) => `${MINI_APP}?${new URLSearchParams({ club: clubId })}`

/** What the site's pages are called here. */
const TABS: Record<string, string | undefined> = {
  '/': 'home',
  '/tournaments': 'tournaments',
  '/rating': 'rating',
  '/profile': 'profile',
  '/online-poker': 'poker',
}

/**
 * Screens link to pages of the site, and some of those are places of the mini app, too: a club or a tab. Null for all
 * others. `search` is that of the open page, whose club stays.
 */
export function findInMiniApp({ pathname, searchParams }: URL, search: string): string | null {
  const place = new URLSearchParams(searchParams)
  const [, namedClub] = /^\/(?:club|t)\/([^/]+)\/?$/.exec(pathname) ?? []
  const tab = TABS[pathname]
  if (!namedClub && !tab) return null
  const club = namedClub ?? new URLSearchParams(search).get('club')
  // Online tournaments belong to no club.
  if (club && tab !== 'poker') place.set('club', club)
  if (tab) place.set('tab', tab)
  return `${MINI_APP}?${place}`
}
