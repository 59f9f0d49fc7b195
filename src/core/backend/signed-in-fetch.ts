import { BACKEND_ANON_KEY } from '../site/settings.ts'
import { getStoredSession } from './access-token.ts'
import { isOnline, onConnection } from './connection.ts'
import { fetchBackend } from './fetch-backend.ts'

const RENEWAL = /\/auth\/v1\/token\?grant_type=refresh_token/

const comeOnline = () =>
  new Promise<void>((online) => {
    const stop = onConnection((isThere) => {
      if (!isThere) return
      stop()
      online()
    })
  })

/**
 * The client gives up renewing a session for a minute after it has failed, and sends everything as a visitor
 * meanwhile: the backend would refuse what the person may do, and hide what he may see. So a renewal waits for the
 * connection, and a signed-in person's request never goes out without his name.
 */
export async function fetchAsSignedIn(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const address = input instanceof Request ? input.url : String(input)
  if (RENEWAL.test(address)) {
    for (;;) {
      if (!isOnline()) await comeOnline()
      try {
        return await fetchBackend(input, init)
      } catch (error) {
        if (isOnline()) throw error
      }
    }
  }
  if (
    address.includes('/rest/v1/') &&
    new Headers(init?.headers).get('Authorization') === `Bearer ${BACKEND_ANON_KEY}` &&
    getStoredSession()
  )
    throw new TypeError('Failed to fetch: the session is not renewed yet')
  return fetchBackend(input, init)
}
