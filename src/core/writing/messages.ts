import type { ToastOffer } from '@/ui/ToastText.tsx'
import { toast } from '@/ui/toast.ts'
import { createLogger } from '../logger.ts'
import { failureText, isRefusal } from './write.ts'

const log = createLogger('Write')

/** A headline, with a line below it when there is more to say, and a button for what can still be done about it. */
export type Message = string | readonly [title: string, text: string, offer?: ToastOffer]

/** What the person is told about a change. */
export interface Messages<T> {
  /** Once the backend has answered. */
  done?: Message | ((result: T) => Message | undefined)
  /** Headline of a failure; the reason follows it. */
  failed?: string
  /**
   * Shows a failure on the page instead of in a toast, and takes it off (null) for another try. A
   * refusal speaks for itself; anything else is told by `failed`.
   */
  showFailure?: (text: string | null) => void
}

export function tellSuccess<T>({ done }: Messages<T>, result: T) {
  const message = typeof done === 'function' ? done(result) : done
  if (typeof message === 'string') toast.success(message)
  else if (message) toast.success(...message)
}

export function tellFailure<T>({ failed, showFailure }: Messages<T>, error: unknown) {
  log.warn(failed ?? 'a change failed:', error)
  const reason = failureText(error)
  if (showFailure) showFailure(isRefusal(error) ? reason : (failed ?? reason))
  else if (failed) toast.error(failed, reason)
  else toast.error(reason)
}
