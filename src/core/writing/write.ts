import { createLogger } from '../logger.ts'

const log = createLogger('Write')

/** A refusal in words for the person; without any, the row rules let the change pass by without touching a row. */
export class Refused extends Error {
  constructor(
    reason = 'Недостаточно прав или запись уже удалена',
    /** What has to be done first. */
    readonly offer?: { label: string; accept: () => unknown },
  ) {
    super(reason)
    this.name = 'Refused'
  }
}

interface Answer<T> {
  data: T
  error: unknown
}

/** An earlier try was stored, and its answer is gone. */
export const isStored = (error: unknown) => (error as { code?: string } | null)?.code === 'PT425'

/** Somebody else has just done the same. */
export const isDoneAlready = (error: unknown) => (error as { code?: string } | null)?.code === 'PT410'

/** What every caller takes for a success, whether he expects rows or a procedure's word. */
export const SOME_SUCCESS: unknown = Object.assign([{}], { success: true })

/** The answer of a read or procedure; its error is thrown. */
export async function unwrap<T>(request: PromiseLike<Answer<T>>): Promise<NonNullable<T>> {
  const { data, error } = await request
  if (isStored(error)) return SOME_SUCCESS as NonNullable<T>
  if (error) throw error
  return data as NonNullable<T>
}

/** An update, upsert or delete that has not been sent yet. */
interface Change {
  select(columns: 'id'): PromiseLike<Answer<unknown[] | null>>
}

/**
 * Sends a change of a table with an `id`, and gives the rows that it changed. None means that the change was refused,
 * which the backend does not report as an error. `reason` says so in other words.
 */
export async function changedRows(change: Change, reason?: string) {
  const rows = await unwrap(change.select('id'))
  if (!rows.length) throw new Refused(reason)
  return rows
}

/** Codes whose message the database wrote for the person who reads it. */
const SPOKEN_CODES = /^(P0001|PT\d{3}|42501)$/

/** The backend has said no: another try would get the same answer. */
export const isRefusal = (error: unknown) =>
  error instanceof Refused || SPOKEN_CODES.test((error as { code?: string } | null)?.code ?? '')

const wordsOf = (error: unknown) => {
  const { message = '', name = '' } = (error ?? {}) as Record<string, string>
  // The backend's client passes a failure on with its name in the message.
  return `${name} ${message}`
}

/** The backend wasn't reached, or no answer came. */
export const isUnreachable = (error: unknown): boolean =>
  /fetch|network|load failed|TimeoutError|AbortError/i.test(wordsOf(error))

/** A change went out, and whether it was made is not known. */
export const hasNoAnswer = (error: unknown): boolean => /no answer came|TimeoutError/.test(wordsOf(error))

/** By the code of the backend or the database, or by the status of a function's answer. */
const REASONS: readonly (readonly [RegExp, string])[] = [
  [/^(42501|403)$/, 'Недостаточно прав'],
  [/^(PGRST301|401)$/, 'Вход больше не действует. Войдите снова'],
  // Another version has its procedures and columns, which this page doesn't know.
  [/^PGRST20/, 'Страница устарела. Обновите её'],
  [/^413$/, 'Текст слишком большой'],
  [/^429$/, 'Слишком много запросов сразу. Попробуйте через минуту'],
  [/^5(7014|3200)$/, 'Сервер не успел. Попробуйте ещё раз'],
  [/^54000$/, 'Это слишком много за один раз. Попробуйте по частям'],
  [/^22003$/, 'Слишком большое число'],
  [/^23505$/, 'Такая запись уже есть'],
  [/^(22|23502|23514)/, 'Такое значение не подходит'],
]

/** What to tell a person about a failure; Russian messages of the backend's procedures pass through. */
export function failureText(error: unknown): string {
  if (error instanceof Refused) return error.message
  const { code, message } = (error ?? {}) as Record<string, unknown>
  // Browsers number their own failures.
  const sign = typeof code === 'string' && code ? code : (/^HTTP (\d+)/.exec(String(message))?.[1] ?? '')
  if (SPOKEN_CODES.test(sign) && /[а-яё]/i.test(String(message))) return String(message)
  const reason = REASONS.find(([signs]) => signs.test(sign))?.[1]
  if (reason) return reason
  if (hasNoAnswer(error))
    return 'Ответ не пришёл, хотя всё могло сохраниться. Нажмите ещё раз, ничего не меняя: дважды это не запишется'
  if (isUnreachable(error)) return 'Нет связи с сервером. Попробуйте ещё раз'
  log.error('unexpected failure:', error)
  return 'Что-то пошло не так. Попробуйте ещё раз'
}
