import { useQuery, useQueryClient } from '@tanstack/react-query'
import { createContext, type ReactNode, use, useEffect, useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { createLogger } from '@/core/logger.ts'
import { askAhead } from '@/core/reading/ask-ahead.ts'
import { followSubject } from '@/core/reading/live-changes.ts'
import { hasClubRole, USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useAuth } from '@/core/session/session.tsx'
import { unwrap } from '@/core/writing/write.ts'
import { findChosenClub, keepOpenClub, useChosenClub } from './chosen-club.ts'

const log = createLogger('UserClub')

export type Club = Tables<'clans'>

const LASTING_MS = 5 * 60_000

const readClub = (accountId: string, clubId: string) =>
  Promise.all([
    unwrap(backendClient.from('clans').select('*').eq('id', clubId).maybeSingle()),
    unwrap(backendClient.rpc('get_club_role', { p_user_id: accountId, p_clan_id: clubId })),
  ])

/** Hardly ever it is another one, so it is read without waiting for the answer which. */
const LAST_CLUB = 'tav-last-run-club'

async function readUserClub(accountId: string, wanted: string | null) {
  const last = wanted ?? localStorage.getItem(LAST_CLUB)
  const [clubId, likely] = await Promise.all([
    unwrap(backendClient.rpc('get_user_clan_id', { p_user_id: accountId, p_wanted: wanted })),
    isUuid(last) ? readClub(accountId, last) : undefined,
  ])
  if (!clubId) {
    log.debug('No clan found for user')
    return null
  }
  const [club, role] = likely && clubId === last ? likely : await readClub(accountId, clubId)
  log.debug('Role check:', accountId, clubId, role)
  if (!club) {
    log.error('Club not found for id:', clubId)
    return null
  }
  localStorage.setItem(LAST_CLUB, clubId)
  return { club, role }
}

const userClubKey = (accountId: string | undefined, wanted: string | null) => [
  ...USER_CLUB_KEY,
  accountId,
  wanted,
]

export function askForUserClub(accountId: string) {
  const wanted = findChosenClub(new URLSearchParams(location.search))
  askAhead(userClubKey(accountId, wanted), () => readUserClub(accountId, wanted))
}

/** A role that was taken away and a name that was changed on another device show at once. */
function useFollowedClub(clubId: string | undefined) {
  const queries = useQueryClient()
  useEffect(() => {
    if (!clubId) return
    const changed = () => queries.invalidateQueries({ queryKey: USER_CLUB_KEY })
    let isBehind = false
    const follower = {
      changed,
      joined: () => isBehind && changed(),
      lost: () => {
        isBehind = true
      },
    }
    const stops = [
      followSubject(`club:${clubId}:record`, follower),
      followSubject(`club:${clubId}:staff`, follower),
    ]
    return () => {
      for (const stop of stops) stop()
    }
  }, [clubId, queries])
}

/** The club that the signed-in person runs or belongs to, and what he may do there. */
function useUserClub() {
  const { user, loading } = useAuth()
  const { chosen } = useChosenClub()
  const query = useQuery({
    queryKey: userClubKey(user?.id, chosen),
    queryFn: () => readUserClub(user?.id ?? '', chosen),
    enabled: Boolean(user),
    staleTime: LASTING_MS,
    // A link to a club of others has led to this one, which the address names from now on.
    placeholderData: (found, before) =>
      found?.club.id === chosen && before?.queryKey.includes(user?.id) ? found : undefined,
  })
  const { club = null, role = null } = query.data ?? {}
  const clubId = club?.id
  const queries = useQueryClient()
  useEffect(() => {
    if (!clubId) return
    // This window goes on with it, whatever is opened in others, and needn't read it again for that.
    if (clubId !== chosen)
      queries.setQueryData(userClubKey(user?.id, clubId), query.data, { updatedAt: query.dataUpdatedAt })
    keepOpenClub(clubId)
  }, [clubId, chosen, query.data, query.dataUpdatedAt, queries, user])
  useFollowedClub(clubId)
  const [open, setOpen] = useState<{ accountId: string | undefined; club: Club; lost?: Club }>()
  if (club && open?.club !== club) {
    const isLost = open?.accountId === user?.id && open?.club.id === chosen && chosen !== club.id
    const lost = open?.club.id === club.id ? open.lost : isLost ? open?.club : undefined
    setOpen({ accountId: user?.id, club, lost })
  }
  return {
    club,
    /** The one that was open until the person lost his role there; nobody has asked for another. */
    lostClub: open?.lost,
    role,
    isOwner: hasClubRole(role, 'owner'),
    isAdmin: hasClubRole(role, 'admin'),
    isVovivudu: hasClubRole(role, 'vovivudu'),
    loading: user ? query.isPending : loading,
    /** The lookup waits for the connection, and says nothing yet. */
    isPaused: query.isPaused,
    /** The lookup failed, which is not the same as having no club. */
    error: query.data === undefined ? query.error : null,
    retry: query.refetch,
  }
}

type ClubContextValue = ReturnType<typeof useUserClub>

const ClubContext = createContext<ClubContextValue | null>(null)

export const ClubProvider = ({ children }: { children: ReactNode }) => (
  <ClubContext value={useUserClub()}>{children}</ClubContext>
)

export function useClub(): ClubContextValue {
  const value = use(ClubContext)
  if (!value) throw new Error('useClub must be used within a ClubProvider')
  return value
}

/** For what is shown only inside the panel, which opens for nobody without a club. */
export function useOpenClub(): ClubContextValue & { club: Club } {
  const value = useClub()
  if (!value.club) throw new Error('useOpenClub is used outside the panel')
  return value as ClubContextValue & { club: Club }
}
