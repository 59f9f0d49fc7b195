import { PostgrestClient } from '@supabase/postgrest-js'
import { BACKEND_URL } from '../site/settings.ts'
import { fetchAsSignedIn } from './callers.ts'
import type { Database } from './database.types.ts'
import { namingHeaders } from './naming-headers.ts'

const fetchNamed: typeof fetch = (input, init) => {
  const headers = new Headers(init?.headers)
  for (const [name, value] of Object.entries(namingHeaders(String(input)))) headers.set(name, value)
  return fetchAsSignedIn(input, { ...init, headers })
}

/**
 * The window's one client for tables and procedures. Accounts, live changes and files have pieces of their own, so
 * that they are fetched by those who need them: `account.ts`, `core/reading`, `core/files`.
 */
export const backendClient = new PostgrestClient<Database>(`${BACKEND_URL}/rest/v1`, {
  headers: { Accept: 'application/json' },
  schema: 'public',
  fetch: fetchNamed,
})
