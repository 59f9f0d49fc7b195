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

/** The answer of a read or procedure; its error is thrown. */
export async function unwrap<T>(request: PromiseLike<Answer<T>>): Promise<NonNullable<T>> {
  const { data, error } = await request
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

/** No answer came: whether the change was made is not known. */
export function isUnreachable(error: unknown): boolean {
  const { message = '', name = '' } = (error ?? {}) as Record<string, string>
  // The backend's client passes a failure on with its name in the message.
  return /fetch|network|load failed|TimeoutError|AbortError/i.test(`${name} ${message}`)
}

/** What to tell a person about a failure; Russian messages of the backend's procedures pass through. */
export function failureText(error: unknown): string {
  const { code = '', message = '' } = (error ?? {}) as Record<string, string>
  if (error instanceof Refused) return error.message
  if (SPOKEN_CODES.test(code) && /[а-яё]/i.test(message)) return message
  if (code === '42501') return 'Недостаточно прав'
  if (code === 'PGRST301') return 'Вход больше не действует. Войдите снова'
  // Another version has its procedures and columns, which this page doesn't know.
  if (code.startsWith('PGRST20')) return 'Страница устарела. Обновите её'
  if (code === '413') return 'Текст слишком большой'
  if (code === '22003') return 'Слишком большое число'
  if (code === '23505') return 'Такая запись уже есть'
  if (/^(22|23502|23514)/.test(code)) return 'Такое значение не подходит'
  if (isUnreachable(error)) return 'Нет связи с сервером. Попробуйте ещё раз'
  log.error('unexpected failure:', error)
  return 'Что-то пошло не так. Попробуйте ещё раз'
}
