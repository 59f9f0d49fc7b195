import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { seededRandom } from '../../src/tournament/seating/seats/fixtures.ts'
import { QUICK_BLIND_STRUCTURES } from '../../src/tournament/structures/generator/presets.ts'
import { botSeats, bots, houseOf } from './bots.ts'
import { minutesAfter, moscowTime } from './calendar.ts'
import { MAIN_TABLE } from './hands.ts'
import { demoAccounts, people, playerId } from './people.ts'
import { drawWeighted } from './play.ts'
import { idOf } from './rows.ts'

const DAY = 24 * 60

const CASH_TABLES: TablesInsert<'poker_tables'>[] = [
  { name: 'Разминка', small_blind: 5, big_blind: 10, min_buy_in: 200, max_buy_in: 1000, max_players: 6 },
  {
    name: MAIN_TABLE,
    small_blind: 10,
    big_blind: 20,
    min_buy_in: 400,
    max_buy_in: 2000,
    max_players: 9,
    run_it_twice_enabled: true,
    status: 'playing',
  },
  {
    name: 'Один на один',
    small_blind: 25,
    big_blind: 50,
    min_buy_in: 1000,
    max_buy_in: 5000,
    max_players: 2,
    action_time_seconds: 20,
  },
  {
    name: 'Бомба каждые десять раздач',
    small_blind: 10,
    big_blind: 20,
    min_buy_in: 400,
    max_buy_in: 2000,
    max_players: 6,
    straddle_enabled: true,
    bomb_pot_enabled: true,
  },
]

interface OnlineTournament {
  name: string
  start: Date
  buyIn: number
  players: number
  /** The server plays for them, so that whoever enters finds a game. */
  isHouse?: boolean
  isOver?: boolean
  /** Nobody has handed them out yet. */
  hasTicketsLeft?: boolean
  /** How many are still in; it is paused. */
  left?: number
  settings?: Partial<TablesInsert<'online_poker_tournaments'>>
}

const planOnline = (now: Date): OnlineTournament[] => [
  { name: 'Осенний сателлит', start: moscowTime(now, -110, '21:00'), buyIn: 500, players: 14, isOver: true },
  {
    name: 'Сателлит к финалу сезона',
    start: moscowTime(now, -2, '21:00'),
    buyIn: 1000,
    players: 18,
    isOver: true,
  },
  {
    name: 'Ночной сателлит',
    start: moscowTime(now, -5, '22:00'),
    buyIn: 500,
    players: 16,
    isOver: true,
    hasTicketsLeft: true,
  },
  { name: 'Марафон на билеты', start: minutesAfter(now, -80), buyIn: 1000, players: 27, left: 12 },
  // The game server starts it as soon as somebody enters.
  {
    name: 'Бесплатный сателлит',
    start: now,
    buyIn: 0,
    players: 5,
    isHouse: true,
    settings: { auto_start: true, min_players: 6, max_players: 9 },
  },
  // Those who have entered never come, so it waits for more.
  {
    name: 'Вечерний сателлит',
    start: minutesAfter(now, 25),
    buyIn: 1000,
    players: 11,
    settings: { auto_start: true, min_players: 18, guaranteed_prize_pool: 15_000 },
  },
  {
    name: 'Алмазный нокаут',
    start: moscowTime(now, 3, '20:00'),
    buyIn: 2000,
    players: 5,
    settings: { tournament_format: 'pko', rebuy_enabled: true, rebuy_cost: 2000 },
  },
  {
    name: 'Бесплатная тренировка',
    start: moscowTime(now, 1, '19:00'),
    buyIn: 0,
    players: 5,
    isHouse: true,
    settings: {
      auto_start: true,
      min_players: 6,
      max_players: 9,
      tournament_format: 'freezeout',
      tickets_for_top: 1,
    },
  },
]

/** Of the structure that they are played by. */
const LEVEL_SECONDS = 600

/** In per cent, of what fewer than twenty have paid, and of what fewer than thirty have. */
const SHARES = [60, 40]
const LARGE_SHARES = [50, 30, 20]

const STACK = 5000
const LEVELS = (QUICK_BLIND_STRUCTURES[0]?.levels ?? []).map((level) => ({ ...level }))

/** The first has most, and together they have all chips. */
function stackOf(index: number, left: number, all: number): number {
  const share = (place: number) => Math.floor((2 * all * (left - place)) / (left * (left + 1)))
  const rest = Array.from({ length: left - 1 }, (_, other) => share(other + 1)).reduce(
    (sum, one) => sum + one,
    0,
  )
  return index ? share(index) : all - rest
}

/** Where a tournament stands that goes on with a press. */
const paused = (start: Date) => {
  const { level = 1, small_blind, big_blind, ante } = LEVELS[6] ?? {}
  return {
    ...{ status: 'paused' as const, current_level: level, small_blind, big_blind, ante, seconds_left: 312 },
    started_at: start.toISOString(),
  }
}

/** Entries to live tournaments for the first places. */
const TICKETS = [3, 2, 1]

interface Movement {
  player_id: string
  amount: number
  transaction_type: string
  description: string
  at: Date
}

/** The database keeps the wallets by them. */
function walletRows(movements: Movement[]) {
  const walletId = (player: string) => idOf('wallet', player)
  const owners = [...new Set(movements.map(({ player_id }) => player_id))]
  return {
    diamond_wallets: owners.map((player_id) => ({ id: walletId(player_id), player_id })),
    diamond_transactions: movements
      .sort((a, b) => a.at.getTime() - b.at.getTime())
      .map(({ at, ...movement }) => ({
        ...movement,
        wallet_id: walletId(movement.player_id),
        created_at: at.toISOString(),
      })),
  }
}

/** Online tournaments with their entries, and what they have done to the players' wallets. */
export function onlineRows(now: Date) {
  const random = seededRandom(7)
  const poker_tables: TablesInsert<'poker_tables'>[] = CASH_TABLES.map((table) => ({
    id: idOf('table', table.name),
    ...table,
  }))
  const poker_table_players: TablesInsert<'poker_table_players'>[] = botSeats(poker_tables)
  const online_poker_tournaments: TablesInsert<'online_poker_tournaments'>[] = []
  const online_poker_tournament_levels: TablesInsert<'online_poker_tournament_levels'>[] = []
  const online_poker_tournament_payouts: TablesInsert<'online_poker_tournament_payouts'>[] = []
  const online_poker_tournament_participants: TablesInsert<'online_poker_tournament_participants'>[] = []
  const tournament_tickets: TablesInsert<'tournament_tickets'>[] = []
  const movements: Movement[] = []

  for (const tournament of planOnline(now)) {
    const { name, start, buyIn, players, isHouse, isOver = false, left = 0, settings } = tournament
    const tournament_id = idOf('online', name)
    // The one who signs in as a player has won a ticket to look at.
    const others = people.filter(
      (person) => !(left && demoAccounts.some((account) => account.name === person.name)),
    )
    const field = drawWeighted(others, (person) => (person.name === 'Павел Ривер' ? 1000 : 1), random)
    const finished = minutesAfter(start, 130)
    const entries = (isHouse ? houseOf(MAIN_TABLE) : field).slice(0, players)
    // Where heads are hunted, half of each entry lies on one.
    const bounty_value = settings?.tournament_format === 'pko' ? buyIn / 2 : 0
    online_poker_tournaments.push({
      id: tournament_id,
      name,
      tournament_format: 'satellite',
      status: isOver ? 'completed' : 'registration',
      buy_in: buyIn,
      prize_pool: (buyIn - bounty_value) * players,
      max_players: 27,
      level_duration: LEVEL_SECONDS,
      registration_start: minutesAfter(start, -7 * DAY).toISOString(),
      scheduled_start_at: start.toISOString(),
      created_at: minutesAfter(start, -7 * DAY).toISOString(),
      ...(isOver && { started_at: start.toISOString(), finished_at: finished.toISOString() }),
      ...(left && paused(start)),
      ...settings,
    })
    online_poker_tournament_levels.push(...LEVELS.map((level) => ({ tournament_id, ...level })))
    const tables = left ? ['Стол 1', 'Стол 2'] : []
    const tableId = (table: string) => idOf('table', `${name}: ${table}`)
    for (const table of tables) {
      const { small_blind, big_blind, ante } = paused(start)
      poker_tables.push({
        ...{ id: tableId(table), name: table, tournament_id, small_blind, big_blind, ante },
        table_type: 'tournament',
        status: 'playing',
      })
    }
    if (left)
      online_poker_tournament_payouts.push(
        ...LARGE_SHARES.map((percentage, index) => ({ tournament_id, position: index + 1, percentage })),
      )
    const prizes = isOver ? SHARES.map((share) => (buyIn * players * share) / 100) : []
    for (const [index, { name: player }] of entries.entries()) {
      const player_id = playerId(player)
      const isOut = isOver || (left > 0 && index >= left)
      const entered = minutesAfter(isOver || left ? start : now, -30 - index * 17)
      const chips = left ? stackOf(index, left, STACK * players) : STACK
      const seat = left && !isOut && { table_id: tableId(`Стол ${1 + (index % 2)}`), seat_number: index >> 1 }
      if (seat) poker_table_players.push({ ...seat, player_id, stack: chips })
      online_poker_tournament_participants.push({
        tournament_id,
        player_id,
        status: isOut ? 'eliminated' : seat ? 'playing' : 'registered',
        chips: !isOut ? chips : index ? 0 : STACK * players,
        ...seat,
        bounty_value,
        registered_at: entered.toISOString(),
        ...(isOut && {
          finish_position: index + 1,
          prize_amount: prizes[index] ?? 0,
          eliminated_at: minutesAfter(start, (isOver ? 130 : 78) - (index * 70) / players).toISOString(),
        }),
      })
      if (!buyIn) continue
      const diamonds = { player_id, at: entered }
      movements.push(
        {
          ...diamonds,
          amount: 2500,
          transaction_type: 'purchase',
          description: 'Покупка за 500 ₽',
          at: minutesAfter(entered, -45),
        },
        { ...diamonds, amount: -buyIn, transaction_type: 'tournament_entry', description: `Взнос: ${name}` },
      )
    }
    if (!isOver) continue
    for (const [index, amount] of prizes.entries()) {
      const player_id = playerId(entries[index]?.name ?? '')
      const place = { tournament_id, player_id, position: index + 1 }
      online_poker_tournament_payouts.push({ ...place, percentage: SHARES[index] ?? 0, amount })
      const won = { player_id, amount, at: finished }
      movements.push({ ...won, transaction_type: 'tournament_prize', description: `Приз: ${name}` })
    }
    if (tournament.hasTicketsLeft) continue
    const expires = minutesAfter(finished, 90 * DAY)
    tournament_tickets.push(
      ...TICKETS.map((entry_count, index) => ({
        player_id: playerId(entries[index]?.name ?? ''),
        won_from_tournament_id: tournament_id,
        finish_position: index + 1,
        entry_count,
        status: expires < now ? ('expired' as const) : ('active' as const),
        issued_at: finished.toISOString(),
        expires_at: expires.toISOString(),
      })),
    )
  }

  // What one of two has won at a table, the other has lost there.
  const evenings = [...drawWeighted(people, () => 1, random).slice(0, 13), { name: 'Павел Ривер' }]
  let won = 0
  for (const [index, { name }] of evenings.entries()) {
    const at = minutesAfter(now, -(3 + index * 2) * DAY)
    won = index % 2 ? -won : Math.round(random() * 20) * 50
    const player_id = playerId(name)
    movements.push(
      {
        player_id,
        amount: 1000,
        transaction_type: 'bonus',
        description: 'За регистрацию',
        at: minutesAfter(at, -5),
      },
      {
        player_id,
        amount: -1000,
        transaction_type: 'cash_game_buyin',
        description: `Бай-ин: ${MAIN_TABLE}`,
        at,
      },
      {
        player_id,
        amount: 1000 + won,
        transaction_type: 'cash_game_cashout',
        description: `Кэшаут: ${MAIN_TABLE}`,
        at: minutesAfter(at, 75),
      },
    )
  }
  for (const { name, kind, table } of bots) {
    const player_id = playerId(name)
    const seat = poker_table_players.find((one) => one.player_id === player_id)
    const diamonds = { player_id, at: minutesAfter(now, -60) }
    if (kind === 'cash')
      movements.push({
        ...diamonds,
        amount: 100_000,
        transaction_type: 'purchase',
        description: 'Стартовые алмазы бота',
      })
    if (seat)
      movements.push({
        ...diamonds,
        amount: -(seat.stack ?? 0),
        transaction_type: 'cash_game_buyin',
        description: `Бай-ин: ${table}`,
      })
  }
  movements.push(...byAdministrators(now))
  return {
    online_poker_tournaments,
    poker_tables,
    poker_table_players,
    online_poker_tournament_levels,
    online_poker_tournament_participants,
    online_poker_tournament_payouts,
    tournament_tickets,
    ...walletRows(movements),
  }
}

const byAdministrators = (now: Date): Movement[] =>
  [
    { name: 'Барон', amount: 500, transaction_type: 'admin_add', description: 'Компенсация за сбой' },
    { name: 'Маша Туз', amount: 800, transaction_type: 'admin_add', description: 'Приз за конкурс' },
    { name: 'Маша Туз', amount: -300, transaction_type: 'admin_remove', description: 'Начислено по ошибке' },
    {
      name: 'Барон',
      amount: -500,
      transaction_type: 'tournament_entry',
      description: 'Взнос: Дневной турнир',
    },
    { name: 'Барон', amount: 500, transaction_type: 'refund', description: 'Возврат взноса: Дневной турнир' },
  ].map(({ name, ...movement }, index) => ({
    ...movement,
    player_id: playerId(name),
    at: minutesAfter(now, -300 + index * 40),
  }))

export const banRows = (now: Date): TablesInsert<'poker_bans'>[] =>
  [
    { name: 'Гоша Рейз', reason: 'Оскорбления в чате', hours: 1 },
    { name: 'Стас Баббл', reason: 'Сговор за столом' },
    { name: 'Толя Анте', reason: 'Затягивал время', hours: -2 },
  ].map(({ name, reason, hours }) => ({
    player_id: playerId(name),
    reason,
    banned_at: minutesAfter(now, -180).toISOString(),
    expires_at: hours === undefined ? null : minutesAfter(now, hours * 60).toISOString(),
  }))

export const creditRows = (): TablesInsert<'player_balances'>[] =>
  people.slice(0, 15).map(({ name }, index) => ({
    player_id: playerId(name),
    balance: 10_000 + 500 * ((index * 7) % 11),
  }))
