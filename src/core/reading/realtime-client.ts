import { RealtimeClient } from '@supabase/realtime-js'
import { followSession, readSession } from '../backend/account.ts'
import { answerTime } from '../backend/connection.ts'
import { startStopwatch } from '../device/clocks.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'

/** A line that has not opened by then never will, and the client would wait for it for minutes. */
const OPENS_WITHIN_MS = 5000
/** To open it takes several ways there and back. */
const WAYS = 4
const MOST_TRIES_APART_MS = 3000

let silence = startStopwatch()

/** How long nothing has come over the line, in milliseconds. */
export const lineSilence = () => silence()

/** To be called with `new`, as the browser's own. */
function PromptSocket(address: string | URL, protocols?: string | string[]): WebSocket {
  const socket = new WebSocket(address, protocols)
  const limit = setTimeout(() => socket.close(), Math.max(OPENS_WITHIN_MS, WAYS * answerTime()))
  socket.addEventListener('open', () => clearTimeout(limit))
  socket.addEventListener('message', () => {
    silence = startStopwatch()
  })
  return socket
}

/** The window's one line for everything that is heard at once. */
export const realtimeClient = new RealtimeClient(`${BACKEND_URL.replace(/^http/, 'ws')}/realtime/v1`, {
  params: { apikey: BACKEND_ANON_KEY },
  accessToken: async () => (await readSession())?.access_token ?? BACKEND_ANON_KEY,
  transport: PromptSocket as unknown as typeof WebSocket,
  reconnectAfterMs: (tries) => Math.min(500 * tries, MOST_TRIES_APART_MS),
})

followSession((_, session) => {
  realtimeClient.setAuth(session?.access_token)
})
