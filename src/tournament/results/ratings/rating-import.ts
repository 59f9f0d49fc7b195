import {
  type ColumnNames,
  findColumns,
  findUnusedColumns,
  NAME_HEADINGS,
  NICK_HEADINGS,
  RATING_HEADINGS,
  TELEGRAM_HEADINGS,
} from '@/core/import/columns.ts'
import { type ImportRow, IS_TOTAL, isTotal, settleRows } from '@/core/import/import-rows.ts'
import { isShortened, type TableLine } from '@/core/import/table-file.ts'
import { nameKey } from '@/core/same-name.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'

/** One line of a file with ratings. */
export interface RatingImportRow extends ImportRow<KnownPlayer> {
  /** A Telegram user name, a Telegram id of digits only, or a player's name. */
  identifier: string
  /** The same as the backend looks for it; empty for a name. */
  contact: { telegram?: string; telegram_username?: string }
  /** Whole points, as they are stored. */
  rating: number | null
  name: string
}

const HEADINGS: ColumnNames<'telegram' | 'nick' | 'name' | 'rating'> = {
  telegram: [...TELEGRAM_HEADINGS, 'telegram_id', 'username/telegram_id', 'логин'],
  nick: NICK_HEADINGS,
  name: NAME_HEADINGS.filter((name) => !NICK_HEADINGS.includes(name)),
  rating: [...RATING_HEADINGS, 'очки'],
}

/**
 * The number that a cell holds, if it holds nothing else: thousands may be apart, and the fraction may follow a comma.
 */
export function parseRating(cell: string): number | null {
  const bare = cell.replace(/(\d)[\s\u00a0\u202f']+(?=\d{3}(?!\d))/g, '$1').trim()
  const number = /^[+-]?\d{1,3}([.,]\d{3})+$/.test(bare) ? bare.replace(/[.,]/g, '') : bare.replace(',', '.')
  return /^[+-]?\d+(\.\d+)?(e\d+)?$/i.test(number) ? Number(number) : null
}

interface Columns {
  identifier: number
  rating: number
  name: number
  /** Players stand there by their names alone, be they in Latin letters. */
  isNamed?: boolean
}

/** Where the heading names the columns; where it knows no name they come in their usual order. Null: one is missing. */
function readHeading(cells: readonly string[]): Columns | null {
  const { telegram, nick, name, rating } = findColumns(cells, HEADINGS)
  const identifier = telegram ?? nick ?? name
  if (rating === undefined && identifier === undefined) return { identifier: 0, rating: 1, name: 2 }
  if (rating === undefined || identifier === undefined) return null
  return { identifier, rating, name: name ?? nick ?? -1, isNamed: telegram === undefined }
}

export function countRatingHeadings(cells: readonly string[]) {
  const { rating, ...players } = findColumns(cells, HEADINGS)
  const known = Object.keys(players).length
  return rating === undefined || !known ? 0 : 1 + known
}

interface Ratings {
  rows: RatingImportRow[]
  /** The headings of columns that nothing is taken from. */
  unused: string[]
}

/** The lines of a table, each with what is wrong with it; only a heading has none. Null when a column is missing. */
export function readRatingRows(lines: readonly TableLine[], highestRating: number): Ratings | null {
  const heading = lines[0]?.cells ?? []
  const columns = readHeading(heading)
  if (!columns) return null
  const hasHeading = parseRating(heading[columns.rating] ?? '') === null
  const usedIn = new Map<string, number>()
  const rows = lines.slice(hasHeading ? 1 : 0).map(({ line, cells }) => {
    const cell = (column: number) => cells[column]?.trim() ?? ''
    let [typed, name] = [cell(columns.rating), cell(columns.name)]
    // Between commas a fraction looks like another column.
    if (/^\d+$/.test(typed) && /^\d{1,2}$/.test(name)) {
      ;[typed, name] = [`${typed}.${name}`, cell(columns.name + 1)]
    }
    const player = cell(columns.identifier)
    // A name may begin with the sign, too.
    const identifier =
      player.replace(/^(@(?=([a-z]\w{3,}|\d*)$)|(https?:\/\/)?(t|telegram)\.me\/)/i, '') || name
    const isName = !player || (columns.isNamed && !player.startsWith('@'))
    const contact = isName ? {} : readTelegram(identifier)
    const rating = parseRating(typed)
    const mayBeAnother = !hasContact(contact)
    const key = mayBeAnother ? nameKey(identifier) : identifier.toLowerCase()
    const earlier = usedIn.get(key)
    const problem = findProblem(identifier, typed, rating, highestRating, mayBeAnother ? undefined : earlier)
    if (!problem && !earlier) usedIn.set(key, line)
    const repeats = mayBeAnother && earlier ? String(earlier) : undefined
    const row = { id: String(line), identifier, contact, rating: rating && Math.round(rating), name }
    return { ...row, problem, repeats, known: null }
  })
  return { rows, unused: hasHeading ? findUnusedColumns(heading, Object.values(columns)) : [] }
}

function findProblem(
  identifier: string,
  typed: string,
  rating: number | null,
  highestRating: number,
  usedIn: number | undefined,
): string | undefined {
  if (!identifier) return 'Не указан игрок'
  if (isTotal(identifier)) return IS_TOTAL
  if (isShortened(identifier)) return `Таблица сократила номер: ${identifier}. Укажите его как текст`
  if (!typed) return 'Не указан рейтинг'
  if (rating === null) return `Рейтинг «${typed}» — не число`
  if (rating < 0 || rating > highestRating) return `Рейтинг должен быть от 0 до ${highestRating}`
  return usedIn ? `Повторяет строку ${usedIn}` : undefined
}

const hasContact = (contact: RatingImportRow['contact']) => Object.keys(contact).length > 0

function readTelegram(identifier: string): RatingImportRow['contact'] {
  if (/^\d+$/.test(identifier)) return { telegram: identifier }
  return /^[a-z]\w{3,}$/i.test(identifier) ? { telegram_username: identifier } : {}
}

/** What somebody new will be called. */
export const nameOf = ({ identifier, contact, name }: RatingImportRow) =>
  (hasContact(contact) && name) || identifier

/** A line as the backend takes it, for looking up whom it means and for storing its rating. */
export const toStoredRating = (row: RatingImportRow) => ({
  player_id: row.known?.id ?? row.chosen ?? null,
  name: nameOf(row),
  rating: row.rating,
  seen: row.known?.rating,
  ...row.contact,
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
