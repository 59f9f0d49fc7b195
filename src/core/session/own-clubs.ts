import { useQuery } from '@tanstack/react-query'
import { backendClient } from '../backend/backend-client.ts'
import { unwrap } from '../writing/write.ts'
import { hasClubRole, USER_CLUB_KEY } from './club-role.ts'
import { useAuth } from './session.tsx'

/** The clubs of the signed-in person with his role in each, those that he runs first. */
export const readOwnClubs = () => unwrap(backendClient.rpc('get_own_clubs'))

export type OwnClub = Awaited<ReturnType<typeof readOwnClubs>>[number]

/** The parts of a page ask for them one after another, as they come. */
const ONE_PAGE_MS = 10_000

export function useOwnClubs(isWanted = true) {
  const { user } = useAuth()
  return useQuery({
    queryKey: [...USER_CLUB_KEY, 'all', user?.id],
    queryFn: readOwnClubs,
    staleTime: ONE_PAGE_MS,
    enabled: isWanted && Boolean(user),
  })
}

/** Those that he runs. */
export const useStaffClubs = () =>
  useOwnClubs().data?.filter(({ role }) => hasClubRole(role, 'vovivudu')) ?? []

/** Owner or administrator of the club: a director runs its tournaments, not the club. */
export function useIsClubManager(clubId: string | undefined): boolean {
  const { isAdmin } = useAuth()
  const { data: clubs } = useOwnClubs()
  return isAdmin || hasClubRole(clubs?.find(({ id }) => id === clubId)?.role, 'admin')
}
