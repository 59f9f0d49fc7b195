/** One line of a file with ratings. */
export interface RatingImportRow {
  /** As the file numbers it, its header included. */
  line: number
  /** A Telegram user name, a Telegram id of digits only, or a player's name. */
  identifier: string
  rating: number | null
  name: string
  /** Why the line can't be used. */
  problem?: string
}

export type MatchType = 'username' | 'telegram_id' | 'name' | 'not_found'

export interface RatingImportMatch {
  importRow: RatingImportRow
  player: { id: string; name: string; rating: number; isMember: boolean } | null
  matchType: MatchType
  selected: boolean
  /** Somebody whom nobody knows becomes a new player. */
  willCreate: boolean
}

const HEADERS = {
  identifier: ['username', 'telegram', 'telegram_id', 'telegram id', 'телеграм', 'tg', 'ник', 'логин'],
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

type Columns = Record<keyof typeof HEADERS, number>

/** Where a header names the columns; without known names they come in their usual order. */
function findColumns(header: readonly string[]): Columns {
  const names = header.map((cell) => cell.toLowerCase().trim())
  const find = (field: keyof typeof HEADERS) => names.findIndex((name) => HEADERS[field].includes(name))
  const found = { identifier: find('identifier'), rating: find('rating'), name: find('name') }
  if (found.rating < 0) return { identifier: 0, rating: 1, name: 2 }
  return { ...found, identifier: found.identifier < 0 ? found.name : found.identifier }
}

/** The lines of a table, each with what is wrong with it; only a header has none. */
export function readRatingRows(table: readonly string[][], highestRating: number): RatingImportRow[] {
  const [header = []] = table
  const columns = findColumns(header)
  const hasHeader = parseRating(header[columns.rating] ?? '') === null
  const usedIn = new Map<string, number>()
  return table.flatMap((cells, index) => {
    if (hasHeader && index === 0) return []
    const line = index + 1
    const cell = (column: number) => cells[column]?.trim() ?? ''
    let [typed, name] = [cell(columns.rating), cell(columns.name)]
    // Between commas a fraction looks like another column.
    if (/^\d+$/.test(typed) && /^\d{1,2}$/.test(name)) {
      ;[typed, name] = [`${typed}.${name}`, cell(columns.name + 1)]
    }
    const identifier = cell(columns.identifier).replace(/^@/, '') || name
    const rating = parseRating(typed)
    const key = identifier.toLowerCase()
    const problem = findProblem(identifier, typed, rating, highestRating, usedIn.get(key))
    if (!problem) usedIn.set(key, line)
    return { line, identifier, rating, name, problem }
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
  if (rating === null) return `Рейтинг «${typed}» — не число`
  if (rating < 0 || rating > highestRating) return `Рейтинг должен быть от 0 до ${highestRating}`
  return usedIn ? `Повторяет строку ${usedIn}` : undefined
}

const isTelegramId = (identifier: string) => /^\d+$/.test(identifier)
const isUserName = (identifier: string) => /^[a-z]\w{3,}$/i.test(identifier)

/** A line as the backend takes it, for looking up whom it means and for storing its rating. */
export const toWire = ({ identifier, name, rating }: RatingImportRow, playerId?: string) => ({
  player_id: playerId ?? null,
  name: name || identifier,
  rating,
  ...(isTelegramId(identifier) && { telegram: identifier }),
  ...(isUserName(identifier) && { telegram_username: identifier }),
})

/** What the backend found for a line. */
export interface FoundPlayer {
  player_id: string
  name: string
  rating: number
  is_member: boolean
  found_by: 'username' | 'telegram_id' | 'name'
}

/** What becomes of each line, until the person decides otherwise. */
export const matchImportRows = (
  rows: readonly RatingImportRow[],
  found: readonly (FoundPlayer | null)[],
): RatingImportMatch[] =>
  rows.map((importRow, index) => {
    const player = found[index]
    return {
      importRow,
      player: player
        ? { id: player.player_id, name: player.name, rating: player.rating, isMember: player.is_member }
        : null,
      matchType: player?.found_by ?? 'not_found',
      selected: !importRow.problem,
      willCreate: !player && !importRow.problem,
    }
  })

export const RATING_IMPORT_TEMPLATE = [
  'username,rating,name',
  '@example_user,1500,Иван Петров',
  '123456789,1200,Анна Смирнова',
  '',
].join('\n')
