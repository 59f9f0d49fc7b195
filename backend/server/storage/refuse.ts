import { Refusal } from '../http/exchange.ts'

/** The client finds the status in the body; the answer itself is always a 400. */
export function refuse(status: number, error: string, message: string): never {
  throw new Refusal(400, { statusCode: String(status), error, message })
}
