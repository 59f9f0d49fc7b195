import { useAuth } from './session.tsx'

/** A club's own bot vouches for accounts of that club alone. */
const OF_CLUB_BOT = /@bot\d+\.([\da-f-]{36})\./i

/** Whether somebody has to add an address before he gets a role in the club or, without one, founds his own. */
export function useLacksEmail(): (clubId?: string) => boolean {
  const { user } = useAuth()
  const ownClubId = OF_CLUB_BOT.exec(user?.email ?? '')?.[1]
  return (clubId) => (ownClubId ? ownClubId !== clubId : Boolean(user?.is_anonymous))
}
