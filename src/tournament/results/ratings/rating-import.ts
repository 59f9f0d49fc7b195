import { type ColumnNames, findColumns } from '@/core/import/columns.ts'
import { type ImportRow, settleRows } from '@/core/import/import-rows.ts'
import { isShortened, type TableLine } from '@/core/import/table-file.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'

/** One line of a file with ratings. */
export interface RatingImportRow extends ImportRow<KnownPlayer> {
  /** A Telegram user name, a Telegram id of digits only, or a player's name. */
  identifier: string
  /** Whole points, as they are stored. */
  rating: number | null
  name: string
}

type Field = 'identifier' | 'rating' | 'name'

const HEADERS: ColumnNames<Field> = {
  identifier: [
    'username',
    'telegram',
    'telegram_id',
    'telegram id',
    'username/telegram_id',
    'телеграм',
    'tg',
    'ник',
    'логин',
  ],
  rating: ['rating', 'elo', 'rps', 'рейтинг', 'эло', 'очки'],
  name: ['name', 'player', 'имя', 'игрок', 'фио', 'покерный ник'],
}

/**
 * The number that a cell holds, if it holds nothing else: thousands may be apart, and the fraction may follow a comma.
 */
export function parseRating(cell: string): number | null {
  const bare = cell.replace(/(\d)[\s\u00a0\u202f']+(?=\d{3}(?!\d))/g, '$1').trim()
  const number = /^[+-]?\d{1,3}(,\d{3})+$/.test(bare) ? bare.replaceAll(',', '') : bare.replace(',', '.')
  return /^[+-]?\d+(\.\d+)?(e\d+)?$/i.test(number) ? Number(number) : null
}

/** Where a header names the columns; without known names they come in their usual order. */
function readHeader(header: readonly string[]): Record<Field, number> {
  const { identifier, rating, name = -1 } = findColumns(header, HEADERS)
  return rating === undefined
    ? { identifier: 0, rating: 1, name: 2 }
    : { identifier: identifier ?? name, rating, name }
}

/** The lines of a table, each with what is wrong with it; only a header has none. */
export function readRatingRows(lines: readonly TableLine[], highestRating: number): RatingImportRow[] {
  const header = lines[0]?.cells ?? []
  const columns = readHeader(header)
  const hasHeader = parseRating(header[columns.rating] ?? '') === null
  const usedIn = new Map<string, number>()
  return lines.slice(hasHeader ? 1 : 0).map(({ line, cells }) => {
    const cell = (column: number) => cells[column]?.trim() ?? ''
    let [typed, name] = [cell(columns.rating), cell(columns.name)]
    // Between commas a fraction looks like another column.
    if (/^\d+$/.test(typed) && /^\d{1,2}$/.test(name)) {
      ;[typed, name] = [`${typed}.${name}`, cell(columns.name + 1)]
    }
    const identifier = cell(columns.identifier).replace(/^@/, '') || name
    const rating = parseRating(typed)
    const key = identifier.toLowerCase()
    const earlier = usedIn.get(key)
    const isName = !isTelegramId(identifier) && !isUserName(identifier)
    const problem = findProblem(identifier, typed, rating, highestRating, isName ? undefined : earlier)
    if (!problem && !earlier) usedIn.set(key, line)
    const repeats = isName && earlier ? String(earlier) : undefined
    const row = { id: String(line), identifier, rating: rating && Math.round(rating), name }
    return { ...row, problem, repeats, known: null }
  })
}

function findProblem(
  identifier: string,
  typed: string,
  rating: number | null,
  highestRating: number,
  usedIn: number | undefined,
): string | undefined {
  if (!identifier) return 'Не указан игрок'
  if (isShortened(identifier)) return `Таблица сократила номер: ${identifier}. Укажите его как текст`
  if (!typed) return 'Не указан рейтинг'
  if (rating === null) return `Рейтинг «${typed}» — не число`
  if (rating < 0 || rating > highestRating) return `Рейтинг должен быть от 0 до ${highestRating}`
  return usedIn ? `Повторяет строку ${usedIn}` : undefined
}

const isTelegramId = (identifier: string) => /^\d+$/.test(identifier)
export const isUserName = (identifier: string) => /^[a-z]\w{3,}$/i.test(identifier)

/** A line as the backend takes it, for looking up whom it means and for storing its rating. */
export const toStoredRating = ({ identifier, name, rating, known, chosen }: RatingImportRow) => ({
  player_id: known?.id ?? chosen ?? null,
  name: name || identifier,
  rating,
  ...(isTelegramId(identifier) && { telegram: identifier }),
  ...(isUserName(identifier) && { telegram_username: identifier }),
})

/** Whom the lines mean: `answers` has those whom each without a problem may mean. */
export function matchImportRows(
  rows: readonly RatingImportRow[],
  answers: readonly KnownPlayer[][],
): RatingImportRow[] {
  const next = answers.values()
  return settleRows(rows.map((row) => (row.problem ? row : { ...row, found: next.next().value ?? [] })))
}

export const RATING_IMPORT_TEMPLATE = [
  'username,rating,name',
  '@example_user,1500,Иван Петров',
  '123456789,1200,Анна Смирнова',
  '',
].join('\n')
