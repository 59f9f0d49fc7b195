import { backendClient } from '../backend/backend-client.ts'
import { unreachable } from '../backend/connection.ts'
import type { Json } from '../backend/database.types.ts'
import type { WaitingChange } from './device-queue.ts'
import { unwrap } from './write.ts'

/** A dead connection reports no error: after this long a change waits on the device. */
const LONGEST_WAIT_MS = 8000

type Change = Pick<WaitingChange, 'id' | 'action' | 'payload'>

interface Sent {
  change: Change
  answer(answer: Json): void
  refuse(reason: unknown): void
}

let gathered: Sent[] = []

/** Gives what each of these has answered, or why it was refused; nothing for those that have yet to be done. */
async function send(changes: Change[]): Promise<({ answer: Json } | { code: string; message: string })[]> {
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  const [{ id, action, payload }] = changes as [Change]
  if (changes.length === 1) {
    const call = backendClient.rpc(action as 'eliminate_player', { ...payload, p_key: id } as never)
    return [{ answer: await unwrap(call.abortSignal(signal)) }]
  }
  const call = backendClient.rpc('send_waiting_changes', { p_changes: changes as unknown as Json })
  const outcomes = await unwrap(call.abortSignal(signal))
  return outcomes.map(({ code, message, answer }) => (code ? { code, message } : { answer }))
}

async function sendGathered() {
  const sent = gathered
  gathered = []
  try {
    const outcomes = await send(sent.map(({ change }) => change))
    for (const [index, { answer, refuse }] of sent.entries()) {
      const outcome = outcomes[index] ?? unreachable()
      if ('answer' in outcome) answer(outcome.answer)
      else refuse(outcome)
    }
  } catch (error) {
    for (const { refuse } of sent) refuse(error)
  }
}

/**
 * Sends a change by the procedure that does it. Those that have waited for one answer are sent at the same moment, and go out
 * together: nobody who presses quickly on a slow line has to wait for an answer to each.
 */
export const sendTogether = (change: Change) =>
  new Promise<Json>((answer, refuse) => {
    if (!gathered.length) setTimeout(sendGathered)
    gathered.push({ change, answer, refuse })
  })
