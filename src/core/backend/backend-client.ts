import { PostgrestClient } from '@supabase/postgrest-js'
import { BACKEND_URL } from '../site/settings.ts'
import { fetchAsSignedIn } from './callers.ts'
import type { Database } from './database.types.ts'

/**
 * The window's one client for tables and procedures. Accounts, live changes and files have pieces of their own, so
 * that they are fetched by those who need them: `account.ts`, `core/reading`, `core/files`.
 */
export const backendClient = new PostgrestClient<Database>(`${BACKEND_URL}/rest/v1`, {
  headers: { Accept: 'application/json' },
  schema: 'public',
  fetch: fetchAsSignedIn,
})
