/** Who runs a club, from the top down: each may do what those after him may. The director is stored as "vovivudu". */
const CLUB_ROLES = ['owner', 'admin', 'vovivudu'] as const

export type StaffRole = (typeof CLUB_ROLES)[number]

/** Whether a stored role is at least the one that is asked for; members and strangers have none. */
export function hasClubRole(role: string | null | undefined, least: StaffRole): boolean {
  const rank = CLUB_ROLES.indexOf(role as StaffRole)
  return rank >= 0 && rank <= CLUB_ROLES.indexOf(least)
}

/** Founding a club, and whatever else makes the account's club another one, has this read again. */
export const USER_CLUB_KEY = ['user-club']
