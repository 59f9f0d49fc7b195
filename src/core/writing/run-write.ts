import { type QueryClient, type QueryKey, replaceEqualDeep } from '@tanstack/react-query'
import { notePress } from '@/ui/dialogs/hands.ts'
import { beginDeed } from '@/ui/feedback/toast.ts'
import { isOnline } from '../backend/connection.ts'
import { pause } from '../pause.ts'
import { randomId } from '../random-id.ts'
import { liveReadingOf } from '../reading/live-reading.ts'
import { sendWithDemands } from './demands.ts'
import { getDeviceQueue, onItsWay, type WaitingChange } from './device-queue.ts'
import { type ExpectedChange, hideOnceRead, showExpected } from './expected-changes.ts'
import { type Messages, tellFailure, tellSuccess, tellWaiting } from './messages.ts'
import { keepPlace, takeTurn } from './turns.ts'
import { isUnreachable, Refused } from './write.ts'

export interface Write<T> extends Messages<T> {
  /** The key of this press, for whoever has to name it afterwards. */
  id?: string
  /** Names what is changed. */
  name?: string
  /** What becomes of it. Only the same press with the same content is one, however often it comes until it is answered. */
  content?: unknown
  /** Deeds of one line go out one after another, in the order of their presses; if nothing is said, those of one name. */
  line?: string
  /** Sends it. `id` is the same for each try, so that the backend can tell a repetition from a second change. */
  send: (id: string) => Promise<T>
  /**
   * Its words will bring a way back. Until they are said, whoever wants to undo something means this deed, and not the one before.
   */
  isUndoable?: boolean
  /** Shown at once, and taken back when the change is refused. */
  expected?: readonly ExpectedChange[]
  /** What has to be read again afterwards, also after a refusal. Live queries hear of changes by themselves. */
  reloads?: readonly QueryKey[]
  /**
   * Without connection the change waits on the device instead of failing, and `answer` is what it gives. Such changes have their
   * turn together, and `sendTogether` sends them so.
   */
  whenOffline?: Omit<WaitingChange, 'id'> & { answer?: T }
}

/** Neither what is read again nor what waits on the device may keep a button busy for long. */
const LONGEST_WAIT_MS = 4000

/** What the last press on each thing makes of it, until that was answered. */
const pressed = new Map<string, { content: unknown }>()

const isSame = (one: unknown, other: unknown) => replaceEqualDeep(one, other) === one

/**
 * The one way to change something on the backend: shows what is expected, waits its turn, sends, says how it ended, reads again.
 * Never throws: undefined after a failure and for a second tap.
 * `settled` is called when the screens show what is stored.
 */
export async function runWrite<T>(
  queries: QueryClient,
  write: Write<T>,
  settled?: () => void,
): Promise<T | undefined> {
  const { id = randomId(), name = id, content, line = name } = write
  const before = pressed.get(name)
  if (before && isSame(before.content, content)) {
    settled?.()
    return undefined
  }
  const press = { content }
  pressed.set(name, press)
  const { answer, ...change } = write.whenOffline ?? {}
  const waiting = write.whenOffline && ({ id, ...change } as WaitingChange)
  if (waiting) onItsWay.set(id, waiting)
  const turn = takeTurn(line, Boolean(waiting))
  const hasAnswer = notePress()
  const deed = write.isUndoable ? beginDeed(() => keepPlace(line)) : undefined
  const shown = (write.expected ?? []).map((change) => ({ change, hide: showExpected(change) }))
  const hideExpected = () => {
    for (const { hide } of shown) hide()
  }
  const reload = () => {
    for (const { change, hide } of shown) {
      hideOnceRead(queries, change, hide)
      if (change.ids) liveReadingOf(change.queryKey).noteChanged([...change.ids])
    }
    const keys = [...(write.reloads ?? []), ...shown.map(({ change }) => change.queryKey)]
    const reading = Promise.all(keys.map((queryKey) => queries.invalidateQueries({ queryKey })))
    return Promise.race([reading, pause(LONGEST_WAIT_MS)])
  }

  let isWaiting = false
  async function send() {
    await turn.begun
    const queue = getDeviceQueue()
    if (!waiting || !queue) {
      // Sent now, it could go out much later, when nobody expects it any more.
      if (!isOnline()) throw new Refused('Нет связи с сервером. Попробуйте, когда она вернётся')
      if (queue?.count()) await Promise.race([queue.send(), pause(LONGEST_WAIT_MS)])
      if (queue?.count()) throw new Refused('Сначала отправятся действия, которые ждут на этом устройстве')
      return sendWithDemands(() => write.send(id))
    }
    if (isOnline() && !queue.count()) {
      try {
        return await write.send(id)
      } catch (error) {
        if (!isUnreachable(error)) throw error
      }
    }
    await queue.keep(waiting)
    isWaiting = true
    return answer
  }

  let tell = () => {}
  try {
    write.showFailure?.(null)
    const mutation = queries.getMutationCache().build<T | undefined, Error, void, unknown>(queries, {
      mutationKey: [name],
      mutationFn: send,
      networkMode: 'always',
    })
    const result = await mutation.execute()
    if (isWaiting) hideExpected()
    tell = () => (isWaiting ? tellWaiting(write, result) : tellSuccess(write, result as T))
    return result
  } catch (error) {
    hideExpected()
    tell = () => tellFailure(write, error)
    return undefined
  } finally {
    turn.end()
    hasAnswer()
    if (pressed.get(name) === press) pressed.delete(name)
    onItsWay.delete(id)
    const reading = isWaiting ? Promise.resolve() : reload()
    reading.then(settled)
    if (deed) deed.end(tell)
    else tell()
  }
}
