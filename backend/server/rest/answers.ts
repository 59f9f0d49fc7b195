/*
 * Turns the row of texts that a statement gives into an HTTP answer. toAnswer comes first: it
 * refuses results that are too large or break the caller's wishes, and makes numbers of the
 * counts. Its Answer then goes to answerRows for a page or to answerChange for a write, which add
 * the status and the content-range.
 */
import type { Outgoing } from '../http/exchange.ts'
import { MOST_ROWS } from './build-sql.ts'
import { refusal } from './errors.ts'
import type { Query } from './parse-query.ts'
import type { Wishes } from './requests.ts'

export interface Answer {
  body: string
  size: number
  total: number | null
}

export function toAnswer([body, size, total]: (string | null)[], wishes: Wishes): Answer {
  // A statement leaves the size null when its body has too many bytes. Without rows null is
  // normal, since a mere count selects no size, and it becomes 0 below.
  if (wishes.rows && size === null)
    throw refusal(413, '54000', 'The answer is too large', null, 'Ask for fewer rows or columns at a time')
  const count = Number(size ?? 0)
  if (count > wishes.mostAffected) {
    const message = 'Query result exceeds max-affected preference constraint'
    throw refusal(400, 'PGRST124', message, `The query affects ${count} rows`)
  }
  if (wishes.single && wishes.rows && count !== 1) {
    const message = 'Cannot coerce the result to a single JSON object'
    throw refusal(406, 'PGRST116', message, `The result contains ${count} rows`)
  }
  // A list of one row without its brackets is that row.
  const text = wishes.single && body?.startsWith('[') ? body.slice(1, -1) : body
  return {
    body: text ?? 'null',
    size: count,
    total: total === undefined || total === null ? null : Number(total),
  }
}

export const answerText = (
  status: number,
  { body }: Answer,
  { form }: Wishes,
  headers?: Record<string, string>,
): Outgoing => ({
  status,
  headers: {
    'content-type': `${form === 'csv' ? 'text/csv' : 'application/json'}; charset=utf-8`,
    ...headers,
  },
  body,
})

export function answerRows(answer: Answer, query: Query, wishes: Wishes): Outgoing {
  const offset = query.offset ?? 0
  const limit = Math.min(query.limit ?? MOST_ROWS, MOST_ROWS)
  const total = wishes.total ? (answer.total ?? answer.size) : null
  // An offset equal to the total passes and gives an empty page.
  if (total !== null && offset > total) {
    throw refusal(
      416,
      'PGRST103',
      'Requested range not satisfiable',
      `An offset of ${offset} was requested, but there are only ${total} rows.`,
    )
  }
  // Without rows the size follows from the total: offset 20, limit 10 and total 25 give 5, so the
  // range is 20-24/25 and the status 206.
  const size = wishes.rows ? answer.size : Math.max(0, Math.min(limit, (total ?? 0) - offset))
  const range = size ? `${offset}-${offset + size - 1}` : '*'
  const status = total !== null && size < total ? 206 : 200
  return answerText(status, answer, wishes, { 'content-range': `${range}/${total ?? '*'}` })
}

/**
 * With no rows wanted, the number of changed rows is told only in the header.
 */
export function answerChange(withRows: number, without: number, answer: Answer, wishes: Wishes): Outgoing {
  const headers = { 'content-range': `*/${wishes.total ? answer.size : '*'}` }
  return wishes.rows ? answerText(withRows, answer, wishes, headers) : { status: without, headers }
}
