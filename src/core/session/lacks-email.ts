import { readVoucher } from '../made-up-email.ts'
import { useAuth } from './session.tsx'

/** Whether somebody has to add an address before he gets a role in the club or, without one, founds his own. */
export function useLacksEmail(): (clubId?: string) => boolean {
  const { user } = useAuth()
  const ownClubId = readVoucher(user?.email)?.clubId
  return (clubId) => (ownClubId ? ownClubId !== clubId : Boolean(user?.is_anonymous))
}
