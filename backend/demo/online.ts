import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { seededRandom } from '../../src/tournament/seating/fixtures.ts'
import { QUICK_BLIND_STRUCTURES } from '../../src/tournament/structures/presets.ts'
import { minutesAfter, moscowTime } from './calendar.ts'
import { MAIN_TABLE } from './hands.ts'
import { people, playerId } from './people.ts'
import { drawWeighted } from './play.ts'
import { idOf } from './rows.ts'

const DAY = 24 * 60

const WARM_UP = 'Разминка'

const CASH_TABLES: TablesInsert<'poker_tables'>[] = [
  { name: WARM_UP, small_blind: 5, big_blind: 10, min_buy_in: 200, max_buy_in: 1000, max_players: 6 },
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

export const cashTableRows = CASH_TABLES.map((table) => ({ id: idOf('table', table.name), ...table }))

/** The game server plays them, so that whoever comes to this table finds a game. */
const HOUSE_PLAYERS = [
  { name: 'Timur_Fox', seat: 1, avatar: 'poker-avatar-21' },
  { name: 'LilyAce', seat: 4, avatar: 'poker-avatar-17' },
]
const HOUSE_STACK = 1000

export const housePlayerRows: TablesInsert<'players'>[] = HOUSE_PLAYERS.map(({ name, avatar }) => ({
  id: playerId(name),
  name,
  avatar_url: `/assets/${avatar}.png`,
  bot_kind: 'cash',
}))

interface OnlineTournament {
  name: string
  start: Date
  buyIn: number
  players: number
  isOver?: boolean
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
  // The game server starts it at once; who comes within the hour is still let in.
  {
    name: 'Бесплатный сателлит',
    start: now,
    buyIn: 0,
    players: 14,
    settings: { auto_start: true },
  },
  {
    name: 'Вечерний сателлит',
    start: minutesAfter(now, 25),
    buyIn: 1000,
    players: 11,
    settings: { auto_start: true, guaranteed_prize_pool: 15_000 },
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
    players: 8,
    settings: { tournament_format: 'freezeout', tickets_for_top: 1 },
  },
]

/** Of the structure that they are played by. */
const LEVEL_SECONDS = 600

/** Of what fewer than twenty have paid, in per cent. */
const SHARES = [60, 40]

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
  const online_poker_tournaments: TablesInsert<'online_poker_tournaments'>[] = []
  const online_poker_tournament_levels: TablesInsert<'online_poker_tournament_levels'>[] = []
  const online_poker_tournament_payouts: TablesInsert<'online_poker_tournament_payouts'>[] = []
  const online_poker_tournament_participants: TablesInsert<'online_poker_tournament_participants'>[] = []
  const tournament_tickets: TablesInsert<'tournament_tickets'>[] = []
  const movements: Movement[] = []

  for (const { name, start, buyIn, players, isOver = false, settings } of planOnline(now)) {
    const tournament_id = idOf('online', name)
    // The one who signs in as a player has won a ticket to look at, and can still enter where it costs nothing.
    const others = people.filter((person) => buyIn > 0 || person.name !== 'Павел Ривер')
    const field = drawWeighted(others, (person) => (person.name === 'Павел Ривер' ? 1000 : 1), random)
    const finished = minutesAfter(start, 130)
    const entries = field.slice(0, players)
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
      ...settings,
    })
    online_poker_tournament_levels.push(
      ...(QUICK_BLIND_STRUCTURES[0]?.levels ?? []).map((level) => ({ tournament_id, ...level })),
    )
    const prizes = isOver ? SHARES.map((share) => (buyIn * players * share) / 100) : []
    for (const [index, { name: player }] of entries.entries()) {
      const player_id = playerId(player)
      const entered = minutesAfter(isOver ? start : now, -30 - index * 17)
      online_poker_tournament_participants.push({
        tournament_id,
        player_id,
        status: isOver ? 'eliminated' : 'registered',
        chips: !isOver ? 5000 : index ? 0 : 5000 * players,
        bounty_value,
        registered_at: entered.toISOString(),
        ...(isOver && { finish_position: index + 1, prize_amount: prizes[index] ?? 0 }),
        ...(isOver && { eliminated_at: minutesAfter(start, 130 - (index * 100) / players).toISOString() }),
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
  const sitsDown = minutesAfter(now, -60)
  for (const { name } of HOUSE_PLAYERS) {
    const diamonds = { player_id: playerId(name), at: sitsDown }
    movements.push(
      { ...diamonds, amount: 100_000, transaction_type: 'bonus', description: 'Стартовый баланс' },
      {
        ...diamonds,
        amount: -HOUSE_STACK,
        transaction_type: 'cash_game_buyin',
        description: `Бай-ин: ${WARM_UP}`,
      },
    )
  }
  return {
    poker_table_players: HOUSE_PLAYERS.map(({ name, seat }) => ({
      table_id: idOf('table', WARM_UP),
      player_id: playerId(name),
      seat_number: seat,
      stack: HOUSE_STACK,
      notes: { isHouse: true },
    })),
    online_poker_tournaments,
    online_poker_tournament_levels,
    online_poker_tournament_participants,
    online_poker_tournament_payouts,
    tournament_tickets,
    ...walletRows(movements),
  }
}

export const creditRows = (): TablesInsert<'player_balances'>[] =>
  people.slice(0, 15).map(({ name }, index) => {
    const won = 400 * ((index * 7) % 11)
    const lost = 350 * ((index * 5) % 9)
    return {
      player_id: playerId(name),
      balance: 10_000 + won - lost,
      total_won: won,
      total_lost: lost,
      hands_played: 20 + index * 13,
    }
  })
