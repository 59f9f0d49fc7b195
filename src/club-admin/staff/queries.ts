/*
 * Reads a club's active staff and keeps the list live under a key the writes share. Rows whose
 * role is not yet accepted are included, with `accepted_at` to tell them apart.
 */
import { CLUB_ROLES } from '@/club/roles.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/**
 * Reading, reloading and expected changes all go by this key, so it has to be built here and not
 * by hand.
 */
export const clubStaffKey = (clubId: string) => ['club-staff', clubId]

async function readStaff(clubId: string) {
  const staff = await unwrap(
    backendClient
      .from('club_staff')
      .select('id, role, permissions, accepted_at, player:players(id, name, avatar_url)')
      .eq('clan_id', clubId)
      .eq('is_active', true)
      .order('created_at')
      .order('id'),
  )
  // Sorts by the place of the role in CLUB_ROLES. Equal roles keep the query's order by
  // `created_at` and `id`, because the sort is stable.
  return staff.sort((a, b) => CLUB_ROLES.indexOf(a.role) - CLUB_ROLES.indexOf(b.role))
}

/**
 * Derived from the query, so a column added to or dropped from the select changes this type
 * wherever it is used.
 */
export type StaffMember = Awaited<ReturnType<typeof readStaff>>[number]

/** Who serves in a club or is asked to, the head first. */
export const useStaffList = (clubId: string) =>
  useLiveQuery<StaffMember[]>({
    queryKey: clubStaffKey(clubId),
    queryFn: () => readStaff(clubId),
    follows: `club:${clubId}:staff`,
  })
