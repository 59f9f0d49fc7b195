import { toast } from '@/ui/feedback/toast.ts'
import { backendClient } from '../backend/backend-client.ts'
import type { Database } from '../backend/database.types.ts'
import { asOneDeed } from '../backend/same-deed.ts'
import { unwrap } from './write.ts'

type Procedures = Database['public']['Functions']
/** Those that take a key, by which they know a repetition. */
type Booking = {
  [Name in keyof Procedures]: 'p_key' extends keyof Procedures[Name]['Args'] ? Name : never
}[keyof Procedures]

/** A press was taken for a repetition: who meant to book the same amount again has to press once more. Said last. */
const tellRepeated = () =>
  setTimeout(() => toast.info('Записано один раз', 'Нажатие, на которое не пришёл ответ, повторено'))

/**
 * The one way to move an amount: chips, credits, diamonds, a level. Pressed again after no answer came, it is still booked once.
 * `what` tells one booking from another.
 */
export const sendOnce = <T>(what: unknown, send: (key: string) => Promise<T>): Promise<T> =>
  asOneDeed(
    JSON.stringify(what),
    async (key, isRepeated) => {
      const answer = await send(key)
      if (isRepeated) tellRepeated()
      return answer
    },
    true,
  )

/** The same for a procedure of the database. */
export const bookOnce = <Name extends Booking>(name: Name, booked: Omit<Procedures[Name]['Args'], 'p_key'>) =>
  sendOnce([name, booked], async (p_key) => {
    const answer: unknown = await unwrap(backendClient.rpc(name, { ...booked, p_key } as never))
    return answer as NonNullable<Procedures[Name]['Returns']>
  })
