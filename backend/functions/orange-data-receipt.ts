/*
 * Passes an administrator's receipt to the fiscal service and turns its outcome into a plain
 * success or a 502 with the message.
 */
import { randomUUID } from 'node:crypto'
import { sendReceipt } from './shared/fiscal.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'

/** Registers a receipt that an administrator sends to try the service. */
async function sendFiscalReceipt(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const { amount, email, tax_system, test_mode, items } = await readJson(request)
  // A repeat under the same idempotency key keeps the receipt's id; without that header each call
  // makes a new one.
  const { ok, message } = await sendReceipt({
    id: request.headers.get('idempotency-key') ?? randomUUID(),
    amount,
    email,
    tax_system,
    test_mode,
    items,
  })
  return ok ? reply({ success: true }) : refuse(502, message)
}

export default once(sendFiscalReceipt)
