import { json, type Outgoing, Refusal } from '../http/exchange.ts'

export const refusal = (
  status: number,
  code: string,
  message: string,
  details: string | null = null,
  hint: string | null = null,
) => new Refusal(status, { code, message, details, hint })

interface DatabaseFault {
  code?: string
  severity?: string
  message: string
  detail?: string
  hint?: string
}

/** Statuses by the beginning of the database's error code; the longest that fits counts. */
const statuses: Record<string, number> = {
  '08': 503,
  '09': 500,
  '23503': 409,
  '23505': 409,
  '25': 500,
  '25006': 405,
  '2D': 500,
  // Again and again others were in its way. Nothing is done, and the caller tries it later.
  '40': 503,
  '42501': 403,
  '42883': 404,
  '42P01': 404,
  '42P17': 500,
  '53': 503,
  '54': 413,
  '55': 409,
  '57': 503,
  '58': 500,
  F0: 500,
  XX: 500,
}

function statusOf(code: string): number {
  // A procedure chooses its status with a code like PT409.
  const chosen = /^PT([45]\d\d)$/.exec(code)?.[1]
  if (chosen) return Number(chosen)
  return statuses[code] ?? statuses[code.slice(0, 2)] ?? 400
}

/** Out of time or out of memory: the statement's own fault, which the log needn't hear of. */
const TOO_MUCH = /^(57014|53200)$/
const tooMuch = { message: 'This takes too long or too much room. Ask for less', details: null, hint: null }

/** What went wrong, in the form that the client library hands on to the screens. */
export function answerFault(error: unknown, isAnonymous: boolean): Outgoing {
  if (error instanceof Refusal) return json(error.status, error.body)
  const fault = error as DatabaseFault
  if (!fault.severity || !fault.code) throw error
  if (TOO_MUCH.test(fault.code)) return json(503, { code: fault.code, ...tooMuch })
  const status = fault.code === '42501' && isAnonymous ? 401 : statusOf(fault.code)
  if (status >= 500) {
    console.error('[Rest]', fault.code, fault.message)
    return json(status, { code: fault.code, message: 'The database failed', details: null, hint: null })
  }
  const { code, message, detail = null, hint = null } = fault
  return json(status, { code, message, details: detail, hint })
}
