/*
 * Describes each list that can be exported and reads it into rows keyed by column heading. The
 * screen draws its cards from DATASETS and calls the chosen entry's read, passing the start of the
 * period. Hands and actions apply that start and stop at MOST_ROWS; the others are read without
 * either. Each query ends its sorting with id, which gives equal rows a fixed order.
 */
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { CsvRow } from '@/core/files/csv.ts'

interface Dataset {
  /**
   * Serves as the choice in the address and as a part of the file's name: 'hands' gives a name
   * that starts with poker_hands_.
   */
  value: string
  emoji: string
  label: string
  /** How many there may be. */
  note: string
  /** Whether a period can be chosen; the other lists are always read whole. */
  hasPeriod?: boolean
  /**
   * The headings, equal to the keys of the rows that read returns. A heading renamed in one place
   * must be renamed in the other.
   */
  columns: string[]
  /** One row a line, the newest first where there is a period; `since` is the earliest that is wanted. */
  read(since?: string): Promise<CsvRow[]>
}

/** More than a spreadsheet likes to open. */
export const MOST_ROWS = 100_000
/**
 * The start of Unix time. It stands in when no period is given, so the queries can apply their
 * lower bound without a case for its absence.
 */
const LONG_AGO = new Date(0).toISOString()

/**
 * Brings a time to UTC: 12:00 at +03:00 becomes 09:00Z. Null stays null, while text that is no
 * date would make toISOString throw.
 */
export const toInstant = (at: string | null) => at && new Date(at).toISOString()

/**
 * Players with a bot_kind are left out, and the best rating comes first.
 */
async function readPlayers(): Promise<CsvRow[]> {
  // The lists don't depend on each other, so they are read at the same time; if either fails, the
  // whole export does.
  const [players, contacts] = await Promise.all([
    readAllRows(() =>
      backendClient
        .from('players')
        .select('id, name, elo_rating, games_played, wins, created_at')
        .is('bot_kind', null)
        .order('elo_rating', { ascending: false })
        .order('id'),
    ),
    readAllRows(() => backendClient.from('player_contacts').select('id, email, telegram').order('id')),
  ])
  // Looks contacts up by id instead of searching the list for each player. A player without
  // contacts stays in the file, with both fields undefined.
  const contactsOf = new Map(contacts.map((known) => [known.id, known]))
  return players.map((player) => ({
    ID: player.id,
    Имя: player.name,
    Email: contactsOf.get(player.id)?.email,
    Telegram: contactsOf.get(player.id)?.telegram,
    Рейтинг: player.elo_rating,
    'Игр сыграно': player.games_played,
    Побед: player.wins,
    Создан: toInstant(player.created_at),
  }))
}

/**
 * The highest balance comes first. The ID column is the player's, not that of the balance row, and
 * the inner join leaves out balances without a player.
 */
async function readBalances(): Promise<CsvRow[]> {
  const balances = await readAllRows(() =>
    backendClient
      .from('player_balances')
      .select('*, player:players!inner(name)')
      .order('balance', { ascending: false })
      .order('id'),
  )
  return balances.map((one) => ({
    ID: one.player_id,
    Игрок: one.player.name,
    Баланс: one.balance,
    Выиграно: one.total_won,
    Проиграно: one.total_lost,
    'Рук сыграно': one.hands_played,
  }))
}

async function readHands(since = LONG_AGO): Promise<CsvRow[]> {
  // Newest first matters together with the limit: when there are more than MOST_ROWS hands, it is
  // the oldest that are missing.
  const hands = await readAllRows(
    () =>
      backendClient
        .from('poker_hands')
        .select('hand_number, phase, pot, created_at, completed_at, is_void, table:poker_tables(name)')
        .gte('created_at', since)
        .order('created_at', { ascending: false })
        .order('id'),
    MOST_ROWS,
  )
  // Void is checked before completed, so a void hand reads 'Отменена' whether or not it has a
  // completion time. The table may be missing, and its name is then undefined.
  return hands.map((hand) => ({
    '#': hand.hand_number,
    Стол: hand.table?.name,
    Фаза: hand.phase,
    Банк: hand.pot,
    Время: toInstant(hand.created_at),
    Завершена: hand.is_void ? 'Отменена' : hand.completed_at ? 'Да' : 'Нет',
  }))
}

async function readTables(): Promise<CsvRow[]> {
  const tables = await readAllRows(() =>
    backendClient.from('poker_tables').select('*').order('created_at', { ascending: false }).order('id'),
  )
  // Pairs of limits share a column: blinds of 5 and 10 give 5/10, buy-ins from 100 to 1000 give
  // 100-1000.
  return tables.map((table) => ({
    ID: table.id,
    Название: table.name,
    Статус: table.status,
    'SB/BB': `${table.small_blind}/${table.big_blind}`,
    'Min/Max Buy-in': `${table.min_buy_in}-${table.max_buy_in}`,
    'Макс игроков': table.max_players,
    Создан: toInstant(table.created_at),
  }))
}

/** Names by player id, also of players who were deleted since. */
async function readNames() {
  const lists = await Promise.all([
    readAllRows(() => backendClient.from('players').select('id, name').order('id')),
    readAllRows(() => backendClient.from('departed_players').select('id, name').order('id')),
  ])
  // For an id in both lists the later entry wins, which is the one from departed_players.
  return new Map(lists.flat().map(({ id, name }) => [id, name]))
}

/** The newest first. Actions of one hand are stored at the same moment: their order decides among them. */
async function readActions(since = LONG_AGO): Promise<CsvRow[]> {
  // Names are joined here and not in the query, as they come from two tables.
  const names = await readNames()
  const actions = await readAllRows(
    () =>
      backendClient
        .from('poker_actions')
        .select('hand_id, player_id, action_type, amount, phase, created_at')
        .gte('created_at', since)
        .order('created_at', { ascending: false })
        .order('hand_id')
        .order('action_order', { ascending: false })
        .order('id'),
    MOST_ROWS,
  )
  // An id found in neither list leaves the name undefined; the last column still tells whose
  // action it was. An action without an amount counts as 0.
  return actions.map((action) => ({
    Рука: action.hand_id,
    Игрок: names.get(action.player_id),
    Действие: action.action_type,
    Сумма: action.amount ?? 0,
    Фаза: action.phase,
    Время: toInstant(action.created_at),
    'ID игрока': action.player_id,
  }))
}

/** What can be saved as a file. */
export const DATASETS: readonly Dataset[] = [
  {
    value: 'players',
    emoji: '👤',
    label: 'Игроки',
    note: 'все игроки',
    columns: ['ID', 'Имя', 'Email', 'Telegram', 'Рейтинг', 'Игр сыграно', 'Побед', 'Создан'],
    read: readPlayers,
  },
  {
    value: 'balances',
    emoji: '💰',
    label: 'Балансы',
    note: 'все балансы',
    columns: ['ID', 'Игрок', 'Баланс', 'Выиграно', 'Проиграно', 'Рук сыграно'],
    read: readBalances,
  },
  {
    value: 'hands',
    emoji: '🎴',
    label: 'Раздачи',
    note: 'до 100 000',
    hasPeriod: true,
    columns: ['#', 'Стол', 'Фаза', 'Банк', 'Время', 'Завершена'],
    read: readHands,
  },
  {
    value: 'tables',
    emoji: '🎰',
    label: 'Столы',
    note: 'все столы',
    columns: ['ID', 'Название', 'Статус', 'SB/BB', 'Min/Max Buy-in', 'Макс игроков', 'Создан'],
    read: readTables,
  },
  {
    value: 'actions',
    emoji: '⚡',
    label: 'Действия',
    note: 'до 100 000',
    hasPeriod: true,
    columns: ['Рука', 'Игрок', 'Действие', 'Сумма', 'Фаза', 'Время', 'ID игрока'],
    read: readActions,
  },
]
