import type { ToastOffer } from '@/ui/feedback/ToastText.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { createLogger } from '../logger.ts'
import { failureText, isDoneAlready, isRefusal, isUnreachable, Refused } from './write.ts'

const log = createLogger('Write')

/** A headline, with a line below it when there is more to say, and a button for what can still be done about it. */
export type Message = string | readonly [title: string, text: string, offer?: ToastOffer]

/** What the person is told about a change. */
export interface Messages<T> {
  /** Once the backend has answered. */
  done?: Message | ((result: T) => Message | undefined)
  /** Headline of a failure; the reason follows it. */
  failed?: string
  /** Whom or what it concerns, where somebody else may do the same at the same moment. */
  about?: string
  /**
   * Shows a failure on the page instead of in a toast, and takes it off (null) for another try. A refusal and a
   * lost connection speak for themselves; before anything else stands `failed`.
   */
  showFailure?: (text: string | null) => void
}

const messageFor = <T>({ done }: Messages<T>, result: T) => (typeof done === 'function' ? done(result) : done)

export function tellSuccess<T>(messages: Messages<T>, result: T) {
  const message = messageFor(messages, result)
  if (typeof message === 'string') toast.success(message)
  else if (message) toast.success(...message)
}

/** The same words as with a connection, and the same way back; `result` is what will probably be answered. */
export function tellWaiting<T>(messages: Messages<T>, result: T | undefined) {
  const message = result === undefined ? undefined : messageFor(messages, result)
  const [title, text, offer] = typeof message === 'string' ? [message] : (message ?? ['Сохранено'])
  toast.info(title, [text, 'Ждёт связи'].filter(Boolean).join(' · '), offer)
}

export function tellFailure<T>({ failed, about, showFailure }: Messages<T>, error: unknown) {
  log.warn(failed ?? 'a change failed:', error)
  const reason = failureText(error)
  if (showFailure)
    showFailure(!failed || isRefusal(error) || isUnreachable(error) ? reason : `${failed}. ${reason}`)
  else if (isDoneAlready(error)) toast.info(reason, about)
  else {
    const offer = error instanceof Refused ? error.offer : undefined
    if (failed) toast.error(failed, reason, offer)
    else toast.error(reason, undefined, offer)
  }
}
