import { startStopwatch } from '../device/clocks.ts'
import { createLogger } from '../logger.ts'
import { pause } from '../pause.ts'
import { BACKEND_URL } from '../site/settings.ts'
import { isStored, Refused, SOME_SUCCESS } from '../writing/write.ts'
import { fetchAsSignedIn, fetchAsVisitor } from './callers.ts'
import { isOnline } from './connection.ts'

const log = createLogger('EdgeRetry')

/** These sign people in or serve visitors: a stored session must not speak for the caller. */
const ALWAYS_ANONYMOUS = new Set(['telegram-auth', 'phone-auth', 'get-bot-info'])

interface FunctionResult<T> {
  /** The answer; beside an error, the body that the refusal came with. */
  data: T | null
  error: Error | null
}

function withLimit<T>(work: (signal: AbortSignal) => Promise<T>, ms: number): Promise<T> {
  const request = new AbortController()
  let timer: ReturnType<typeof setTimeout>
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new DOMException('Edge function timeout', 'TimeoutError'))
      request.abort()
    }, ms)
  })
  return Promise.race([work(request.signal), limit]).finally(() => clearTimeout(timer))
}

function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * Calls a serverless function and never throws. Only server errors and failures to reach it are tried again, all within the limit.
 * Most callers want `callFunction`.
 */
export async function invokeEdgeFunctionWithRetry<T = Record<string, unknown>>(
  name: string,
  body: unknown,
  retries = 2,
  delay = 2000,
  limit = 20_000,
): Promise<FunctionResult<T>> {
  const fetchAs = ALWAYS_ANONYMOUS.has(name) ? fetchAsVisitor : fetchAsSignedIn
  const send = async (signal: AbortSignal) => {
    const response = await fetchAs(`${BACKEND_URL}/functions/v1/${name}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal,
    })
    const text = await response.text()
    return {
      ok: response.ok,
      status: response.status,
      answer: response.ok ? JSON.parse(text) : parseBody(text),
    }
  }

  const waited = startStopwatch()
  for (let attempt = 1; ; attempt++) {
    const isLast = () => attempt > retries || waited() + delay >= limit
    try {
      const { ok, status, answer } = await withLimit(send, limit - waited())
      if (ok) return { data: answer as T, error: null }
      if (status < 500 || isLast()) {
        log.warn(`${name} returned ${status}:`, answer)
        const detail = typeof answer === 'string' ? answer : JSON.stringify(answer)
        return { data: answer as T, error: new Error(`HTTP ${status}: ${detail}`) }
      }
      log.debug(`${name} attempt ${attempt} failed (${status}), retrying in ${delay}ms...`)
    } catch (cause) {
      const error = cause instanceof Error ? cause : new Error(String(cause))
      if (isLast() || !isOnline()) {
        log.error(`${name} all attempts failed:`, error.message)
        return { data: null, error }
      }
      log.debug(`${name} attempt ${attempt} error: ${error.message}, retrying...`)
    }
    await pause(delay)
  }
}

interface CallOptions {
  /** Only calls that may safely happen twice are repeated. */
  retries?: number
  limitMs?: number
  /** What to say when the function refuses without a reason. */
  refusal?: string
}

/** What a function answers with; whatever it refuses is thrown with its reason in words. */
export async function callFunction<T extends object = Record<string, unknown>>(
  name: string,
  body: object,
  { retries = 0, limitMs, refusal }: CallOptions = {},
): Promise<T> {
  const { data, error } = await invokeEdgeFunctionWithRetry<T & { error?: unknown; message?: unknown }>(
    name,
    body,
    retries,
    undefined,
    limitMs,
  )
  if (isStored(data)) return SOME_SUCCESS as T
  if (!error && !data?.error) return data as T
  const isBroken = error !== null && !/^HTTP 4/.test(error.message)
  // Where both are given, the message is for people and the error for programs.
  const reason = String(data?.message ?? data?.error ?? '')
  // What servers say of themselves is for programs, too.
  if (/[а-яё]/i.test(reason) || (data?.error && !isBroken)) throw new Refused(reason)
  throw refusal && !isBroken ? new Refused(refusal) : error
}
