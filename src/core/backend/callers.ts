import { BACKEND_ANON_KEY } from '../site/settings.ts'
import { renewRefused, renewSession } from './account.ts'
import { fetchBackend } from './fetch-backend.ts'
import { getStoredSession } from './stored-session.ts'

/** What a request says of its caller. */
export const headersOf = (token: string) => ({
  apikey: BACKEND_ANON_KEY,
  Authorization: `Bearer ${token}`,
})

/**
 * Sends something in the name of whoever is signed in, or else of a visitor. A session that has run out is renewed first;
 * one that the backend refuses is renewed, and `send` is called again. What a signed-in person sends never goes out
 * without his name: the backend would refuse what he may do, and hide what he may see.
 */
export async function asSignedIn<Answer extends { status: number }>(
  send: (token: string) => Promise<Answer>,
): Promise<Answer> {
  const caller = getStoredSession()
  const lasting = await renewSession()
  if (!lasting && getStoredSession()) throw new TypeError('Failed to fetch: the session is not renewed yet')
  // When his session has ended meanwhile, the backend refuses it; he doesn't go on as a visitor, or as the next person.
  const session = caller && lasting?.user.id !== caller.user.id ? caller : lasting
  const answer = await send(session?.access_token ?? BACKEND_ANON_KEY)
  if (!session || answer.status !== 401) return answer
  const renewed = await renewRefused(session)
  return renewed ? send(renewed.access_token) : answer
}

function fetchWith(token: string, input: RequestInfo | URL, init?: RequestInit) {
  const headers = new Headers(init?.headers)
  for (const [name, value] of Object.entries(headersOf(token))) headers.set(name, value)
  return fetchBackend(input, { ...init, headers })
}

export const fetchAsSignedIn: typeof fetch = (input, init) =>
  asSignedIn((token) => fetchWith(token, input, init))

/** For what visitors ask, and where people sign in: no stored session speaks for the caller. */
export const fetchAsVisitor: typeof fetch = (input, init) => fetchWith(BACKEND_ANON_KEY, input, init)
