import { backendNow } from '../backend/backend-time.ts'

/** What is to be joined stays on the device while its owner signs in to his other account, which a letter opens in another tab. */
const JOINING = 'joining_account'
/** For as long as the backend knows the code. */
const KEPT_MS = 15 * 60_000

export interface Joining {
  code: string
  accountId: string
  name: string
  /** By a club's own bot, which opens no account that counts elsewhere. */
  isOpenedByBot?: boolean
  /** Of the account that he has named. */
  email?: string
}

export const keepJoining = (joining: Joining) =>
  localStorage.setItem(JOINING, JSON.stringify({ ...joining, endsAt: backendNow() + KEPT_MS }))

/** Null where it wasn't begun for the account that is open now. */
export function readJoining(user: { id: string; email?: string } | null): Joining | null {
  const kept: (Joining & { endsAt: number }) | null = JSON.parse(localStorage.getItem(JOINING) ?? 'null')
  const isMeant =
    kept && kept.accountId !== user?.id && (!kept.email || kept.email.toLowerCase() === user?.email)
  return isMeant && kept.endsAt > backendNow() ? kept : null
}

export const forgetJoining = () => localStorage.removeItem(JOINING)
