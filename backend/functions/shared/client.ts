import { createClient } from '@supabase/supabase-js'
import type { Database } from '../../../src/core/backend/database.types.ts'
import { senderOf } from './reply.ts'

/** Functions hear no live updates, but the client insists on a socket class, which Node 20 lacks. */
class NoSocket {}

function setting(name: 'BACKEND_URL' | 'BACKEND_ANON_KEY' | 'BACKEND_SERVICE_KEY'): string {
  const value = process.env[name]
  if (!value) throw new Error(`${name} is not set`)
  return value
}

function connect(key: string, bearer = key, sender = '') {
  return createClient<Database>(setting('BACKEND_URL'), key, {
    auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
    global: { headers: { Authorization: `Bearer ${bearer}`, ...(sender && { 'X-Forwarded-For': sender }) } },
    realtime: { transport: NoSocket as never },
  })
}

export type Client = ReturnType<typeof connect>

/** One for each key, as making a client takes longer than asking it something. It holds no session. */
const ownClients = new Map<string, Client>()

/** Past all row rules: only for what the function has checked itself. */
export function serviceClient(): Client {
  const key = setting('BACKEND_SERVICE_KEY')
  const client = ownClients.get(key) ?? connect(key)
  ownClients.set(key, client)
  return client
}

/** What a visitor may do before he signs in. */
export const visitorClient = (): Client => connect(setting('BACKEND_ANON_KEY'))

export interface Caller {
  /** Null for the service key, which belongs to no account. */
  accountId: string | null
  /** The address that he calls from. */
  sender: string
  /** Acts on his behalf, under his row rules. */
  client: Client
}

/** For whoever asks a second time. */
const callers = new WeakMap<Request, Promise<Caller | null>>()

/** Who sent this request; null for a visitor without a session. */
export function callerOf(request: Request): Promise<Caller | null> {
  const caller = callers.get(request) ?? findCaller(request)
  callers.set(request, caller)
  return caller
}

async function findCaller(request: Request): Promise<Caller | null> {
  const token = request.headers.get('authorization')?.replace(/^bearer\s+/i, '')
  const sender = senderOf(request)
  if (!token || token === setting('BACKEND_ANON_KEY')) return null
  if (token === setting('BACKEND_SERVICE_KEY')) return { accountId: null, sender, client: serviceClient() }
  // What he does this way counts for his own line, not for this server's.
  const client = connect(setting('BACKEND_ANON_KEY'), token, sender)
  const { data } = await client.auth.getUser(token)
  return data.user && { accountId: data.user.id, sender, client }
}
