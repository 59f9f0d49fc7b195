import { useCallback, useRef, useState } from 'react'
import { toast } from '@/ui/toast.ts'
import { createLogger } from './logger.ts'
import { failureText, Refused } from './write.ts'

const log = createLogger('Action')

/** A headline, with a line below it when there is more to say. */
export type Said = string | readonly [title: string, text: string]

export interface Texts<T> {
  /** Said once the backend has answered. */
  done?: Said | ((result: T) => Said | undefined)
  /** Headline of a failure; the reason follows it. */
  failed?: string
  /**
   * Shows a failure on the page instead of in a toast, and takes it off (null) for another try. A
   * refusal speaks for itself; anything else is told by `failed`.
   */
  showFailure?: (text: string | null) => void
}

/** Does something and says how it ended; never throws, and gives undefined after a failure. */
export async function perform<T>(
  work: () => Promise<T>,
  { done, failed, showFailure }: Texts<T>,
): Promise<T | undefined> {
  try {
    showFailure?.(null)
    const result = await work()
    const said = typeof done === 'function' ? done(result) : done
    if (typeof said === 'string') toast.success(said)
    else if (said) toast.success(...said)
    return result
  } catch (error) {
    log.warn(failed ?? 'action failed:', error)
    const reason = failureText(error)
    if (showFailure) showFailure(error instanceof Refused ? reason : (failed ?? reason))
    else if (failed) toast.error(failed, reason)
    else toast.error(reason)
    return undefined
  }
}

/** What a button does: performed once at a time, however often it is pressed. */
export function useAction<Args extends unknown[], T>(
  work: (...args: Args) => Promise<T>,
  texts: Texts<T> = {},
): [run: (...args: Args) => Promise<T | undefined>, isRunning: boolean] {
  const [isRunning, setIsRunning] = useState(false)
  const current = useRef({ work, texts, isBusy: false })
  Object.assign(current.current, { work, texts })

  const run = useCallback(async (...args: Args) => {
    const state = current.current
    if (state.isBusy) return undefined
    state.isBusy = true
    setIsRunning(true)
    try {
      return await perform(() => state.work(...args), state.texts)
    } finally {
      state.isBusy = false
      setIsRunning(false)
    }
  }, [])
  return [run, isRunning]
}
