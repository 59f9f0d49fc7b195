import { isUuid } from '../is-uuid.ts'
import { readNextPage } from './next-page.ts'

const PENDING_CLUB = 'pending_club_id'

const CLUB_PATH = /\/clubs?\/([^/?#]+)/i

/** The club that a visitor comes from: named by the address or the page to go back to, or found earlier in this tab. */
export function getClubIdFromUrl({
  search,
  pathname,
  hash,
}: Pick<Location, 'search' | 'pathname' | 'hash'> = location): string | null {
  const query = new URLSearchParams(search)
  const candidates = [
    query.get('club') || query.get('club_id'),
    CLUB_PATH.exec(pathname)?.[1],
    CLUB_PATH.exec(readNextPage(search) ?? '')?.[1],
    new URLSearchParams(hash.slice(1)).get('club'),
    sessionStorage.getItem(PENDING_CLUB),
  ]
  return candidates.find(isUuid) ?? null
}

/** Keeps the club while the visitor is away at a sign-in service. */
export function setPendingClubId(clubId: string | null) {
  if (isUuid(clubId)) sessionStorage.setItem(PENDING_CLUB, clubId)
  else clearPendingClubId()
}

export const clearPendingClubId = () => sessionStorage.removeItem(PENDING_CLUB)
