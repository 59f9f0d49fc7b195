import type { Caller } from './database.ts'

/** Takes the role, the claims and whether the transaction may only read; all end with the transaction. */
export const ACT_AS = `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true),
  set_config('transaction_read_only', $3, true)`

export function actingValues(caller: Caller, readOnly = false): string[] {
  return [caller.role, JSON.stringify(caller.claims), readOnly ? 'on' : 'off']
}
