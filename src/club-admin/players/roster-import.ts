import { type ColumnNames, findColumns } from '@/core/import/columns.ts'
import { type ImportRow, settleRows } from '@/core/import/import-rows.ts'
import { isShortened, type TableLine } from '@/core/import/table-file.ts'
import { randomId } from '@/core/random-id.ts'
import { whoIsMeant } from '@/core/who-is-meant.ts'
import type { KnownPlayer } from '@/player/search/recognition.ts'
import { wholeNumber } from '@/ui/inputs/typed-number.ts'
import { firstPhone, normalizePhone, normalizeTelegramUsername } from './contacts.ts'
import {
  EMPTY_CLUB_PLAYER,
  findContradiction,
  type NewClubPlayer,
  type ToldFigures,
  toStoredPlayer,
} from './new-player.ts'

/** The names that the columns of a roster may have. */
const PLAYER_IMPORT_COLUMN_ALIASES: ColumnNames<keyof NewClubPlayer> = {
  name: ['покерный ник', 'имя', 'name', 'игрок', 'фио', 'никнейм', 'nickname', 'ник'],
  phone: ['телефон', 'phone', 'тел'],
  email: ['email', 'почта', 'e-mail'],
  telegram_username: ['telegram', 'телеграм', 'tg', 'username'],
  games_played: ['турниры', 'турниров', 'games', 'игры', 'игр'],
  wins: ['победы', 'wins', 'побед', '1 место'],
  top3: ['топ-3', 'top3', 'top 3', 'топ3', 'призовые места'],
  elo_rating: ['рейтинг', 'elo', 'rating', 'эло'],
}

/** One line of a roster. */
export interface RosterRow extends ImportRow<KnownPlayer> {
  player: NewClubPlayer
  /** Which figures the line contains, even if they are zeros. */
  told: ToldFigures
}

/** The people in a table, each with what is wrong with his line; null when no column holds their names. */
export function readRoster(lines: readonly TableLine[]): RosterRow[] | null {
  const columns = findColumns(lines[0]?.cells ?? [], PLAYER_IMPORT_COLUMN_ALIASES)
  if (columns.name === undefined) return null
  const rows = lines.slice(1).map(({ line, cells }) => {
    const text = (field: keyof NewClubPlayer) => cells[columns[field] ?? -1]?.trim() ?? ''
    const [wins, top3] = [wholeNumber(text('wins')), wholeNumber(text('top3'))]
    const player = {
      name: text('name'),
      phone: isShortened(text('phone')) ? text('phone') : firstPhone(text('phone')),
      email: text('email'),
      telegram_username: text('telegram_username'),
      // A list of winners alone tells of no other games.
      games_played: text('games_played') ? wholeNumber(text('games_played')) : Math.max(wins, top3, 0),
      wins,
      top3,
      elo_rating: wholeNumber(text('elo_rating')) || EMPTY_CLUB_PLAYER.elo_rating,
    }
    const told = {
      rating: text('elo_rating') !== '',
      games: [text('games_played'), text('wins'), text('top3')].some((figure) => figure !== ''),
    }
    return { id: String(line), player, told, problem: findProblem(player), known: null }
  })
  return compareRows(rows)
}

function findProblem(player: NewClubPlayer): string | undefined {
  const { name, phone, games_played, wins, top3, elo_rating } = player
  if (!name) return 'Не указан покерный ник'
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
 * Marks who stands there twice. People with one name and contacts of their own are different people; whether a name
 * without contacts is one of them only a person can tell.
 */
function compareRows(rows: RosterRow[]): RosterRow[] {
  const lineOf = new Map<string, string>()
  const named = new Map<string, RosterRow[]>()
  const marked = rows.map((row) => {
    if (row.problem) return row
    const contacts = contactsOf(row.player)
    const other = contacts.map((contact) => lineOf.get(contact)).find(Boolean)
    if (other) return { ...row, problem: `Повторяет строку ${other}` }
    for (const contact of contacts) lineOf.set(contact, row.id)
    named.set(row.player.name, [...(named.get(row.player.name) ?? []), row])
    return row
  })
  return marked.map((row) => {
    const namesakes = named.get(row.player.name) ?? []
    if (row.problem || namesakes.length < 2) return row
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
  return settleRows(
    rows.map((row) => {
      if (row.problem) return row
      const found = next.next().value ?? []
      // Each new person gets an id, so that namesakes stay apart when the file is sent again.
      const isNew = row.isNamesake && whoIsMeant({ ...row, found }) === null
      return { ...row, found, chosen: isNew ? randomId() : undefined }
    }),
  )
}

/** A line as the backend stores it. For a member it replaces only the figures that it contains. */
export const toStored = ({ player, told, known, chosen }: RosterRow) => ({
  ...toStoredPlayer(player, known?.is_member ? told : undefined),
  player_id: known?.id ?? chosen ?? null,
  updates: known?.is_member ?? false,
})
