import type { AuthChangeEvent, GoTrueClient, Session } from '@supabase/auth-js'
import { idle } from '../pause.ts'
import { whileOnline } from './connection.ts'
import { getLastingSession, getStoredSession, OWN_SESSION } from './stored-session.ts'

let tellOpened: (client: GoTrueClient) => void
const opened = new Promise<GoTrueClient>((resolve) => {
  tellOpened = resolve
})
let opening: Promise<GoTrueClient> | undefined

async function load() {
  try {
    const { authClient } = await import('./auth-client.ts')
    tellOpened(authClient)
    return authClient
  } catch (error) {
    opening = undefined
    throw error
  }
}

/** The client that signs people in and renews their sessions. Who only looks around never fetches it. */
export function openAccount(): Promise<GoTrueClient> {
  opening ??= load()
  return opening
}

const openForKnown = () => {
  if (getStoredSession()) openAccount().catch(() => {})
}
idle().then(openForKnown)
// Somebody signs in at another window.
globalThis.addEventListener?.('storage', ({ key }) => key === OWN_SESSION && openForKnown())

type Listener = (event: AuthChangeEvent, session: Session | null) => void

/** Tells who is signed in whenever that changes. Call the result to stop. */
export function followSession(listener: Listener): () => void {
  let stop: (() => void) | undefined
  let isWanted = true
  opened.then((client) => {
    if (isWanted) stop = client.onAuthStateChange(listener).data.subscription.unsubscribe
  })
  return () => {
    isWanted = false
    stop?.()
  }
}

/** Signs in with what a letter's link or another sign-in has brought. */
export const startSession = async (tokens: Pick<Session, 'access_token' | 'refresh_token'>) =>
  (await openAccount()).setSession(tokens)

/** The session of whoever is signed in, renewed when it has run out. Only then anybody waits for the client. */
export async function readSession(): Promise<Session | null> {
  const lasting = getLastingSession()
  if (lasting || !getStoredSession()) return lasting
  const { data } = await (await openAccount()).getSession()
  // The client brings nothing when another window has renewed the session meanwhile.
  return data.session ?? getLastingSession()
}

/** The same for what can't wait: it fails as soon as the connection is lost. */
export const renewSession = () => whileOnline(readSession)

const isStored = ({ access_token }: Session) => getStoredSession()?.access_token === access_token

async function renew(refused: Session) {
  const account = await openAccount()
  const { error } = await account.refreshSession()
  // Who was signed out from another device is out here, too.
  if (/^(refresh_token|session)_/.test(error?.code ?? '') && isStored(refused))
    await account.signOut({ scope: 'local' })
}

let renewing: Promise<void> | undefined

/** What takes the place of a session that the backend refuses; null when that person is no longer signed in. */
export async function renewRefused(refused: Session): Promise<Session | null> {
  // Another request or another window may have renewed it already.
  if (isStored(refused)) {
    renewing ??= whileOnline(() => renew(refused)).finally(() => {
      renewing = undefined
    })
    await renewing
  }
  // Meanwhile somebody else may have signed in.
  const stored = getStoredSession()
  return stored?.user.id === refused.user.id && !isStored(refused) ? stored : null
}
