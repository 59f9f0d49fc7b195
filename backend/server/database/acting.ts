import type { Caller } from './database.ts'

/** How long one statement may take; the hosted backend has the same limits. */
const patience: Record<Caller['role'], string> = { anon: '3s', authenticated: '8s', service_role: '8s' }

/**
 * Sets whom a transaction acts for, whether it may only read, and how long its statements may take; the values come from
 * `actingValues`. They end with the transaction, or hold for the next ones on the connection. A failure undoes them.
 */
export const actAs = (duration: 'once' | 'from now on') => {
  const isLocal = duration === 'once'
  return `select set_config('role', $1, ${isLocal}), set_config('request.jwt.claims', $2, ${isLocal}),
    set_config('transaction_read_only', $3, true), set_config('default_transaction_read_only', $3, ${isLocal}),
    set_config('statement_timeout', $4, ${isLocal}), set_config('request.headers', $5, ${isLocal})`
}

/** Waits for the end of the same request, and fails if it has been done. */
export const BEGIN_REQUEST = 'select app.begin_request($1)'

export function actingValues({ role, claims, line, named }: Caller, readOnly = false): string[] {
  const headers = JSON.stringify({ 'x-forwarded-for': line, 'x-named': named })
  return [role, JSON.stringify(claims), readOnly ? 'on' : 'off', patience[role], headers]
}
