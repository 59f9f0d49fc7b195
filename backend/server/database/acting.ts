import type { Caller } from './database.ts'

/** How long one statement may take; the hosted backend has the same limits. */
const patience: Record<Caller['role'], string> = { anon: '3s', authenticated: '8s', service_role: '8s' }

/**
 * Takes the role, the claims, whether the transaction may only read, its patience and the caller's line. They end with it, or hold for those
 * that follow on the connection as well; a transaction that fails takes them back.
 */
export const actAs = (duration: 'once' | 'from now on') => {
  const isLocal = duration === 'once'
  return `select set_config('role', $1, ${isLocal}), set_config('request.jwt.claims', $2, ${isLocal}),
    set_config('transaction_read_only', $3, true), set_config('default_transaction_read_only', $3, ${isLocal}),
    set_config('statement_timeout', $4, ${isLocal}), set_config('request.headers', $5, ${isLocal})`
}

export function actingValues({ role, claims, line }: Caller, readOnly = false): string[] {
  const headers = JSON.stringify({ 'x-forwarded-for': line })
  return [role, JSON.stringify(claims), readOnly ? 'on' : 'off', patience[role], headers]
}
