import { RealtimeClient } from '@supabase/realtime-js'
import { followSession, readSession } from '../backend/account.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'

/** The window's one line for everything that is heard at once. */
export const realtimeClient = new RealtimeClient(`${BACKEND_URL.replace(/^http/, 'ws')}/realtime/v1`, {
  params: { apikey: BACKEND_ANON_KEY },
  accessToken: async () => (await readSession())?.access_token ?? BACKEND_ANON_KEY,
})

followSession((_, session) => {
  realtimeClient.setAuth(session?.access_token)
})
