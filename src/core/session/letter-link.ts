import { getStoredSession } from '../backend/stored-session.ts'

/** Whose token it says that it is; null when it can't be read. Only the backend knows whether that is true. */
function readAccount(token: string | null): { sub: string; email: string } | null {
  try {
    return JSON.parse(atob((token ?? '').split('.')[1]?.replace(/-/g, '+').replace(/_/g, '/') ?? ''))
  } catch {
    return null
  }
}

/** What the link of a letter passed on in the address. It is read at once, for it won't stay there. */
export const fromLink = new URLSearchParams(location.hash.slice(1))
export const isFromLetter = ['access_token', 'error_code', 'message'].some((name) => fromLink.has(name))
export const linkedAccount = readAccount(fromLink.get('access_token'))

/** Anybody can send a link to an account of his own. It takes the place of an open one only when that person agrees. */
export const isForAnother = Boolean(
  linkedAccount && getStoredSession() && getStoredSession()?.user.id !== linkedAccount.sub,
)
export const opensSession = fromLink.has('access_token') && !isForAnother

/** Whether the link was that of a password letter. */
export const isPasswordRecovery = fromLink.get('type') === 'recovery' && !isForAnother
