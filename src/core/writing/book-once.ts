import { toast } from '@/ui/feedback/toast.ts'
import { backendClient } from '../backend/backend-client.ts'
import type { Database } from '../backend/database.types.ts'
import { startStopwatch } from '../device/clocks.ts'
import { pause } from '../pause.ts'
import { randomId } from '../random-id.ts'
import { isUnreachable, Refused, unwrap } from './write.ts'

type Procedures = Database['public']['Functions']
/** Those that take a key, by which they know a repetition. */
type Booking = {
  [Name in keyof Procedures]: 'p_key' extends keyof Procedures[Name]['Args'] ? Name : never
}[keyof Procedures]

const TRIES = 3
const PAUSE_MS = 1000
/** Whoever presses again by then means the same. */
const REPEATED_WITHIN_MS = 5 * 60_000

/** What went out and was not answered: its key, and how long ago it was given up. */
const unanswered = new Map<string, { key: string; since: () => number }>()

/** A press was taken for a repetition: who meant to book the same amount again has to press once more. Said last. */
const tellRepeated = () =>
  setTimeout(() => toast.info('Записано один раз', 'Нажатие, на которое не пришёл ответ, повторено'))

/**
 * The one way to move an amount: chips, credits, diamonds, a level. What is sent again under the same key is done once,
 * so it is sent until an answer comes. `what` tells one booking from another.
 */
export async function sendOnce<T>(what: unknown, send: (key: string) => Promise<T>): Promise<T> {
  const name = JSON.stringify(what)
  const lost = unanswered.get(name)
  const isRepeated = lost !== undefined && lost.since() < REPEATED_WITHIN_MS
  const key = isRepeated ? lost.key : randomId()
  for (let tries = 1; ; tries++) {
    try {
      const answer = await send(key)
      unanswered.delete(name)
      if (isRepeated) tellRepeated()
      return answer
    } catch (error) {
      if (!isUnreachable(error)) {
        unanswered.delete(name)
        throw error
      }
      unanswered.set(name, { key, since: startStopwatch() })
      if (tries === TRIES)
        throw new Refused('Ответ не пришёл. Нажмите ещё раз, ничего не меняя: дважды это не запишется')
      await pause(PAUSE_MS * tries)
    }
  }
}

/** The same for a procedure of the database. */
export const bookOnce = <Name extends Booking>(name: Name, booked: Omit<Procedures[Name]['Args'], 'p_key'>) =>
  sendOnce([name, booked], async (p_key) => {
    const answer: unknown = await unwrap(backendClient.rpc(name, { ...booked, p_key } as never))
    return answer as NonNullable<Procedures[Name]['Returns']>
  })
