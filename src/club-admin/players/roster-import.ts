import {
  type ColumnNames,
  findColumns,
  findNameColumns,
  findUnusedColumns,
  NAME_HEADINGS,
  RATING_HEADINGS,
  TELEGRAM_HEADINGS,
} from '@/core/import/columns.ts'
import { type ImportRow, IS_TOTAL, isTotal, settleRows } from '@/core/import/import-rows.ts'
import { isShortened, type TableLine } from '@/core/import/table-file.ts'
import { randomId } from '@/core/random-id.ts'
import { areTwoNames, nameKey } from '@/core/same-name.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import { readWholeNumber } from '@/ui/inputs/typed-number.ts'
import {
  firstEmail,
  firstPhone,
  normalizePhone,
  normalizeTelegramUsername,
  readTelegram,
} from './contacts.ts'
import {
  EMPTY_CLUB_PLAYER,
  findContradiction,
  type NewClubPlayer,
  type ToldFigures,
  toStoredPlayer,
} from './new-player.ts'

/** The names that the columns of a roster may have. */
const PLAYER_IMPORT_COLUMN_ALIASES: ColumnNames<keyof NewClubPlayer> = {
  name: NAME_HEADINGS,
  phone: [
    ...['телефон', 'phone', 'тел', 'номер телефона', 'мобильный', 'мобильный телефон', 'моб телефон'],
    ...['телефон моб', 'контактный телефон', 'сотовый', 'телефон клиента', 'телефон 1'],
    ...['phone number', 'mobile', 'mobile phone', 'phone 1 value'],
  ],
  email: [
    'email',
    'почта',
    'e-mail',
    'эл. почта',
    'электронная почта',
    'адрес эл. почты',
    'email address',
    'рабочий e-mail',
  ],
  telegram_username: TELEGRAM_HEADINGS,
  games_played: [
    ...['турниры', 'турниров', 'games', 'игры', 'игр', 'кол-во турниров', 'количество турниров'],
    ...['сыграно турниров', 'турниров сыграно', 'кол-во игр', 'количество игр', 'игр сыграно'],
  ],
  wins: ['победы', 'wins', 'побед', '1 место', 'кол-во побед', 'количество побед', 'первые места'],
  top3: ['топ-3', 'top3', 'top 3', 'топ3', 'призовые места', 'призовых мест', 'топ-3 финиши'],
  elo_rating: RATING_HEADINGS,
}

/** One line of a roster. */
export interface RosterRow extends ImportRow<KnownPlayer> {
  player: NewClubPlayer
  /** Which figures the line contains, even if they are zeros. */
  told: ToldFigures
  /** What stands there and can't be read, so that it changes nothing: «рейтинг «много»». */
  unread: string[]
  /** The line of somebody else with the same number or address: a couple may have one. */
  shares?: string
}

const findRosterColumns = (header: readonly string[]) => findColumns(header, PLAYER_IMPORT_COLUMN_ALIASES)

export function countRosterHeadings(cells: readonly string[]) {
  const columns = findRosterColumns(cells)
  return columns.name === undefined ? 0 : Object.keys(columns).length
}

/** «нет» is as little as an empty cell. */
const NONE = /^(нет|н\/?д|no|n\/?a|none|null|nan)$/i

interface Roster {
  rows: RosterRow[]
  /** The headings of columns that nothing is taken from. */
  unused: string[]
}

/** The people in a table, each with what is wrong with his line; null when no column holds their names. */
export function readRoster([heading, ...lines]: readonly TableLine[]): Roster | null {
  const header = heading?.cells ?? []
  const columns = findRosterColumns(header)
  if (columns.name === undefined) return null
  const { surname } = findNameColumns(header)

  function readRow({ line, cells }: TableLine): RosterRow {
    const unread: string[] = []
    /** Undefined where the cell says nothing. */
    function read<Value>(field: keyof NewClubPlayer, reader: (typed: string) => Value | undefined) {
      const column = columns[field] ?? -1
      const typed = cells[column]
      if (!typed || NONE.test(typed)) return undefined
      const value = reader(typed)
      if (value === undefined || value === '') unread.push(`${header[column]}: «${typed}»`)
      return value
    }
    const games = read('games_played', readWholeNumber)
    const wins = read('wins', readWholeNumber)
    const top3 = read('top3', readWholeNumber)
    const rating = read('elo_rating', readWholeNumber)
    const player = {
      name: [cells[columns.name ?? -1], cells[surname ?? -1]].filter(Boolean).join(' '),
      phone: read('phone', (typed) => (isShortened(typed) ? typed : firstPhone(typed))) ?? '',
      email: read('email', firstEmail) ?? '',
      telegram_username: read('telegram_username', readTelegram) ?? '',
      // A list of winners alone tells of no other games.
      games_played: games ?? Math.max(wins ?? 0, top3 ?? 0, 0),
      wins: wins ?? 0,
      top3: top3 ?? 0,
      elo_rating: rating || EMPTY_CLUB_PLAYER.elo_rating,
    }
    const told = {
      rating: rating !== undefined,
      games: games !== undefined,
      wins: wins !== undefined,
      top3: top3 !== undefined,
    }
    return { id: String(line), player, told, unread, problem: findProblem(player), known: null }
  }
  return {
    rows: compareRows(lines.map(readRow)),
    unused: findUnusedColumns(header, [...Object.values(columns), surname]),
  }
}

function findProblem(player: NewClubPlayer): string | undefined {
  const { name, phone, games_played, wins, top3, elo_rating } = player
  if (!name) return 'Не указан покерный ник'
  if (isTotal(name)) return IS_TOTAL
  if (isShortened(phone)) return `Таблица сократила телефон: ${phone}. Укажите его как текст`
  if (elo_rating < 0) return 'Рейтинг не может быть отрицательным'
  if (Math.min(games_played, wins, top3) < 0) return 'Число игр не может быть отрицательным'
  return findContradiction({ games_played, wins, top3 })
}

/** What tells a person from his namesakes; numbers are typed with and without the country's code. */
function contactsOf({ phone, email, telegram_username }: NewClubPlayer): string[] {
  const digits = normalizePhone(phone)
  return [
    digits.length >= 7 ? digits.replace('+', '').slice(-10) : '',
    email.toLowerCase(),
    telegram_username && `@${normalizeTelegramUsername(telegram_username)}`,
  ].filter(Boolean)
}

/**
 * Marks who stands there twice. People with one name and contacts of their own are different people, and so are two names that
 * share a number or an address; whether a name without contacts is one of them only a person can tell, and whether «Иван» is «Иван
 * П.» with the same contact.
 */
function compareRows(rows: RosterRow[]): RosterRow[] {
  const firstWith = new Map<string, RosterRow[]>()
  const named = new Map<string, RosterRow[]>()
  const marked = rows.map((row) => {
    if (row.problem) return row
    const contacts = contactsOf(row.player)
    const others = contacts.flatMap((contact) =>
      (firstWith.get(contact) ?? []).map((other) => ({ contact, other })),
    )
    const { name } = row.player
    const same = others.find(({ other }) => nameKey(other.player.name) === nameKey(name))
    if (same) return { ...row, problem: `Повторяет строку ${same.other.id}` }
    // A Telegram name is one person's.
    const alike = others.find(
      ({ contact, other }) => contact[0] === '@' || !areTwoNames(other.player.name, name),
    )
    if (alike) return { ...row, repeats: alike.other.id }
    for (const contact of contacts) firstWith.set(contact, [...(firstWith.get(contact) ?? []), row])
    const key = nameKey(name)
    named.set(key, [...(named.get(key) ?? []), row])
    return others[0] ? { ...row, shares: others[0].other.id } : row
  })
  return marked.map((row) => {
    const namesakes = named.get(nameKey(row.player.name)) ?? []
    if (row.problem || row.repeats || namesakes.length < 2) return row
    const distinct = namesakes.filter(({ player }) => contactsOf(player).length)
    const first = distinct[0] ?? namesakes[0]
    if (row === first || distinct.includes(row)) return { ...row, isNamesake: distinct.length > 1 }
    return { ...row, repeats: first?.id }
  })
}

/** Whom a line means, as the backend looks him up. */
export const toSought = ({ player }: RosterRow) => {
  const { name, phone, email, telegram_username } = player
  return { name, phone, email, telegram_username }
}

/** The lines with those whom the platform knows: `answers` has them for each that has no problem. */
export function matchRoster(rows: readonly RosterRow[], answers: readonly KnownPlayer[][]): RosterRow[] {
  const next = answers.values()
  const settled = settleRows(
    rows.map((row) => (row.problem ? row : { ...row, found: next.next().value ?? [] })),
  )
  // Each new person gets an id, so that namesakes and couples stay apart when the file is sent again.
  return settled.map((row) =>
    (row.isNamesake || row.shares) && !row.known && !row.problem ? { ...row, chosen: randomId() } : row,
  )
}

/** A line as the backend stores it. For a member it replaces only the figures that it contains. */
export const toStored = ({ player, told, known, chosen }: RosterRow) => ({
  ...toStoredPlayer(player, known?.is_member ? told : undefined),
  player_id: known?.id ?? chosen ?? null,
  updates: known?.is_member ?? false,
  seen: known?.rating,
})
