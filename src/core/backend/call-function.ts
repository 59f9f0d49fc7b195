import { createLogger } from '../logger.ts'
import { pause } from '../pause.ts'
import { BACKEND_URL } from '../site/settings.ts'
import { Refused } from '../writing/write.ts'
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

function withLimit<T>(work: Promise<T>, ms: number): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new DOMException('Edge function timeout', 'TimeoutError')), ms)
  })
  return Promise.race([work, limit]).finally(() => clearTimeout(timer))
}

function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * Calls a serverless function and never throws. Only server errors and failures to reach it are tried again.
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
  const send = async () => {
    const response = await fetchAs(`${BACKEND_URL}/functions/v1/${name}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    })
    const text = await response.text()
    return {
      ok: response.ok,
      status: response.status,
      answer: response.ok ? JSON.parse(text) : parseBody(text),
    }
  }

  for (let attempt = 1; ; attempt++) {
    const isLast = attempt > retries
    try {
      const { ok, status, answer } = await withLimit(send(), limit)
      if (ok) return { data: answer as T, error: null }
      if (status < 500 || isLast) {
        log.warn(`${name} returned ${status}:`, answer)
        const detail = typeof answer === 'string' ? answer : JSON.stringify(answer)
        return { data: answer as T, error: new Error(`HTTP ${status}: ${detail}`) }
      }
      log.debug(`${name} attempt ${attempt} failed (${status}), retrying in ${delay}ms...`)
    } catch (cause) {
      const error = cause instanceof Error ? cause : new Error(String(cause))
      if (isLast || !isOnline()) {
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
  // Where both are given, the message is for people and the error for programs.
  if (typeof data?.error === 'string' && data.error)
    throw new Refused(typeof data.message === 'string' ? data.message : data.error)
  if (error) throw data && refusal ? new Refused(refusal) : error
  return data as T
}
