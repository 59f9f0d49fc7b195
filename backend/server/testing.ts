import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createClient, type SupabaseClient } from '@supabase/supabase-js'
import { WebSocket } from 'ws'
import type { Database as Schema } from '../../src/core/backend/database.types.ts'
import { startBackend } from './backend.ts'
import { readSettings, type Settings } from './settings.ts'
import {
  accounts,
  emailOf,
  type Member,
  members,
  openCopy,
  PASSWORD,
  players,
  type TestDatabase,
} from './testing-database.ts'
import { createTokens, type Tokens } from './tokens.ts'

export type TestClient = SupabaseClient<Schema>

/**
 * A running backend of a test file's own. Its database holds the schema and four accounts, each with
 * a player row and no club; the test adds what it needs, through `database` or a client.
 */
export interface TestBackend {
  url: string
  settings: Settings
  tokens: Tokens
  /** Past all row rules. */
  database: TestDatabase
  accounts: Record<Member, string>
  players: Record<Member, string>
  clients: Record<Member | 'visitor' | 'service', TestClient>
  /** A plain request that brings along the application's key. */
  ask(path: string, init?: RequestInit): Promise<Response>
  /** A client of its own with a session, for what needs more than an access token. */
  signIn(member: Member): Promise<TestClient>
  close(): Promise<void>
}

export async function startTestBackend(changes: Partial<Settings> = {}): Promise<TestBackend> {
  const dataDir = await mkdtemp(join(tmpdir(), 'tavrello-test-'))
  const settings: Settings = { ...readSettings(''), databaseUrl: '', port: 0, dataDir, ...changes }
  const tokens = createTokens('a secret that only tests know, long enough', settings.backendAnonKey)
  const database = await openCopy()
  const backend = await startBackend({ database, tokens, settings })

  const connect = (token?: string) =>
    createClient<Schema>(backend.url, settings.backendAnonKey, {
      realtime: { transport: WebSocket as never },
      auth: { persistSession: false, autoRefreshToken: false },
      ...(token && { accessToken: async () => token }),
    })
  const signed = await Promise.all(
    members.map(async (member) => {
      const claims = { sub: accounts[member], email: emailOf(member) }
      return [member, connect(await tokens.sign(claims, 3600))] as const
    }),
  )
  const clients = {
    ...(Object.fromEntries(signed) as Record<Member, TestClient>),
    visitor: connect(),
    service: connect(tokens.serviceKey),
  }
  return {
    url: backend.url,
    settings,
    tokens,
    database,
    accounts,
    players,
    clients,
    ask: (path, init = {}) =>
      fetch(`${backend.url}/${path}`, {
        ...init,
        headers: { apikey: settings.backendAnonKey, ...(init.headers as Record<string, string>) },
      }),
    async signIn(member) {
      const client = connect()
      const { error } = await client.auth.signInWithPassword({ email: emailOf(member), password: PASSWORD })
      if (error) throw error
      return client
    },
    async close() {
      await Promise.all(Object.values(clients).map((client) => client.removeAllChannels()))
      await backend.close()
      await database.close()
      await rm(dataDir, { recursive: true, force: true })
    },
  }
}
