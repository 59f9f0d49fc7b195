/*
 * Lets a web function be called again without repeating its work. A call is known by a hash of its
 * key, account, path and body; the database procedures begin_call and end_call keep its state, so
 * it doesn't depend on this process's memory.
 */
import { createHash } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { failureText, isRefusal, unwrap } from '../../../src/core/writing/write.ts'
import { callerOf, serviceClient } from './client.ts'
import { refuse, reply, senderOf } from './reply.ts'

type WebFunction<Rest extends unknown[]> = (request: Request, ...rest: Rest) => Promise<Response>

const LOOK_AGAIN_MS = 300

/**
 * For each function that changes or sends something: under one key it does so once. Whoever calls again, as the answer was lost,
 * waits for the first call and gets its answer. What was refused is judged anew.
 */
export function once<Rest extends unknown[]>(work: WebFunction<Rest>): WebFunction<Rest> {
  return async (request, ...rest) => {
    const key = request.headers.get('idempotency-key')
    if (!key) return work(request, ...rest).catch(refuseInWords)
    const account = (await callerOf(request))?.accountId ?? undefined
    // The body can be read only once, and work still needs it, hence the clone. The same key with
    // another body counts as another call.
    const called = [key, account, new URL(request.url).pathname, await request.clone().text()]
    const p_request = createHash('md5').update(JSON.stringify(called)).digest('hex')
    const service = serviceClient()

    // Only a call that isn't known yet breaks out and does the work; the others return from inside
    // the loop or look again.
    for (;;) {
      const known = await unwrap(service.rpc('begin_call', { p_request }))
      if (!known.is_known) break
      if (known.is_lost) return say('PT409', 'Сервер прервался. Проверьте, сделано ли это')
      if (!known.is_under_way)
        return known.answer ? toResponse(known.answer) : say('PT425', 'Это уже сделано')
      await setTimeout(LOOK_AGAIN_MS)
    }
    let p_answer: string | undefined
    try {
      const response = await work(request, ...rest).catch(refuseInWords)
      const answer = await response.clone().text()
      // Some functions report failure with status 200, as in {"ok":false,"description":"…"}. Such
      // an answer is not kept; the pattern sees the flag only as the first member.
      if (response.ok && !/^{"(success|ok)":false\b/.test(answer)) p_answer = answer
      return response
    } finally {
      // Runs after a throw too, then with p_answer undefined, so that the call is still reported
      // as ended.
      const ended = { p_request, p_answer, p_account: account, p_sender: senderOf(request) }
      const { error } = await service.rpc('end_call', ended)
      // Only logged, since the work is done and its response must still reach the caller.
      if (error) console.error('[Functions] an answer was not kept:', error.message)
    }
  }
}

/** What a procedure has refused. */
function refuseInWords(error: unknown): Response {
  if (isRefusal(error)) return refuse(400, failureText(error))
  throw error
}

const toResponse = (answer: string) =>
  new Response(answer, { headers: { 'content-type': 'application/json' } })

/**
 * The status is taken from the code: 'PT409' gives 409.
 */
const say = (code: string, message: string) => reply({ code, message }, Number(code.slice(2)))
