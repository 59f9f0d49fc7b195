import { Refused } from '../writing/write.ts'
import { invokeEdgeFunctionWithRetry } from './functions.ts'

interface CallOptions {
  /** Only calls that may safely happen twice are repeated. */
  retries?: number
  limitMs?: number
}

/** What a function answers with; whatever it refuses is thrown with its reason in words. */
export async function callFunction<T extends object = Record<string, unknown>>(
  name: string,
  body: object,
  { retries = 0, limitMs }: CallOptions = {},
): Promise<T> {
  const { data, error } = await invokeEdgeFunctionWithRetry<T & { error?: string }>(
    name,
    body,
    retries,
    undefined,
    limitMs,
  )
  const reason = data?.error
  if (reason) throw new Refused(reason)
  if (error) throw error
  return data as T
}
