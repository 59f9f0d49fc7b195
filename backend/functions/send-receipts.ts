import { unwrap } from '../../src/core/writing/write.ts'
import { serviceClient } from './shared/client.ts'
import { fieldOf, type Receipt, sendReceipt } from './shared/fiscal.ts'
import { refuse, reply, text } from './shared/reply.ts'
import { isOwnCall } from './shared/rights.ts'

const MOST_AT_ONCE = 20

/**
 * Sends the receipts of payments to the service that registers them. What it refuses waits for an administrator. Where no
 * answer comes, the receipt is sent again under the same id. The scheduler calls it.
 */
export default async function sendReceipts(request: Request): Promise<Response> {
  if (!(await isOwnCall(request))) return refuse(403, 'Это делает только сервер')
  let sent = 0
  while (sent < MOST_AT_ONCE) {
    const owed = (await unwrap(serviceClient().rpc('take_receipt'))) as unknown as Receipt | null
    if (!owed || !(await settle(owed))) break
    sent++
  }
  return reply({ sent })
}

/** Whether the service has answered. */
async function settle(receipt: Receipt): Promise<boolean> {
  const { ok, message, answer } = await sendReceipt(receipt)
  const hasAnswered = answer !== undefined
  const document = text(fieldOf(answer, 'document'), 100) || null
  const link = text(fieldOf(answer, 'link'), 500) || null
  const refused = { ...(hasAnswered && { status: 'error' as const }), problem: message }
  await unwrap(
    serviceClient()
      .from('fiscal_receipts')
      .update(ok ? { status: document ? 'fiscal' : 'sent', problem: null, document, link } : refused)
      .eq('id', receipt.id),
  )
  return hasAnswered
}
