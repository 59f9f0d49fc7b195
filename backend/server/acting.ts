import type { Caller } from './database.ts'

/** How long one statement may take; the hosted backend has the same limits. */
const patience: Record<Caller['role'], string> = { anon: '3s', authenticated: '8s', service_role: '8s' }

/** Takes the role, the claims, whether the transaction may only read and its patience; all end with it. */
export const ACT_AS = `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true),
  set_config('transaction_read_only', $3, true), set_config('statement_timeout', $4, true)`

export function actingValues({ role, claims }: Caller, readOnly = false): string[] {
  return [role, JSON.stringify(claims), readOnly ? 'on' : 'off', patience[role]]
}
