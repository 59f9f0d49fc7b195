import { createClient } from '@supabase/supabase-js'
import { createLogger } from '../logger.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { whileOnline } from './connection.ts'
import type { Database } from './database.types.ts'
import { fetchAsSignedIn } from './signed-in-fetch.ts'

const log = createLogger('Backend')

export const getBackendUrl = () => BACKEND_URL

/** The window's one client: tables, procedures, functions, change feeds, files and the session. */
export const backendClient = createClient<Database>(BACKEND_URL, BACKEND_ANON_KEY, {
  auth: {
    storage: globalThis.localStorage,
    persistSession: true,
    autoRefreshToken: true,
    // The session provider reads the address itself and cleans it afterwards.
    detectSessionInUrl: false,
  },
  global: {
    headers: { apikey: BACKEND_ANON_KEY, Accept: 'application/json' },
    fetch: fetchAsSignedIn,
  },
  db: { schema: 'public' },
  realtime: { params: { apikey: BACKEND_ANON_KEY } },
})

/**
 * Waited for before a change is sent: while a session that has run out can't be renewed, the client would hold the
 * change back and send it much later. Fails when the connection is lost.
 */
export const renewSession = () => whileOnline(backendClient.auth.getSession())

log.debug('address:', BACKEND_URL)
log.debug('client initialised')
