/*
 * Plans the demo's online tournaments and works out the rows that each would have left in the
 * database by now. A plan is first completed with its id, prizes and tables, then players are
 * drawn for it, and the remaining functions derive the tournament, payouts, tickets and wallet
 * movements from these two. The index of an entry is its rank throughout: it decides chips, seat,
 * finish and prize, so the list must not be sorted again on the way.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import type { Random } from '../../src/tournament/seating/seats/chance.ts'
import { QUICK_BLIND_STRUCTURES } from '../../src/tournament/structures/generator/presets.ts'
import { isBarred } from './bans.ts'
import { houseOf } from './bots.ts'
import { minutesAfter, moscowTime } from './calendar.ts'
import { MAIN_TABLE } from './hands.ts'
import { accountHolders, demoAccounts, playerId } from './people.ts'
import { drawWeighted } from './play.ts'
import { idOf } from './rows.ts'
import type { Movement } from './wallets.ts'

/**
 * In minutes, as minutesAfter takes them.
 */
const DAY = 24 * 60

/**
 * Without isOver and left a tournament is still taking registrations. With left it is paused
 * midway, and the settings override the columns that would otherwise be filled in.
 */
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

/**
 * Dates are relative to now, so the demo shows past, paused and coming tournaments whenever it is
 * built. Names have to differ, since the ids are derived from them.
 */
export const planOnline = (now: Date): OnlineTournament[] => [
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
  // The game server starts it as soon as somebody enters, however late that is.
  {
    name: 'Бесплатный сателлит',
    start: now,
    buyIn: 0,
    players: 5,
    isHouse: true,
    settings: { auto_start: true, min_players: 6, max_players: 9, scheduled_start_at: null },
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
/**
 * Shares of either list have to add up to 100.
 */
const LARGE_SHARES = [50, 30, 20]

const STACK = 5000
/**
 * Copies, so that the shared preset stays untouched. If there is no preset the list is empty, and
 * the paused tournament falls back to level 1 without blinds.
 */
const LEVELS = (QUICK_BLIND_STRUCTURES[0]?.levels ?? []).map((level) => ({ ...level }))

/** The first has most, and together they have all chips. */
function stackOf(index: number, left: number, all: number): number {
  // Shares fall in equal steps down to the last player. With 12 left and 135000 chips, the second
  // gets 19038 and the last 1730.
  const share = (place: number) => Math.floor((2 * all * (left - place)) / (left * (left + 1)))
  const rest = Array.from({ length: left - 1 }, (_, other) => share(other + 1)).reduce(
    (sum, one) => sum + one,
    0,
  )
  // The first takes what the others leave, including the chips lost to rounding down: 135000 less
  // 114225 is 20775. So the stacks add up exactly.
  return index ? share(index) : all - rest
}

/** Where a tournament stands that goes on with a press. */
const paused = (start: Date) => {
  // The seventh level. The tournament and its tables both read their blinds from here, which keeps
  // them equal.
  const { level = 1, small_blind, big_blind, ante } = LEVELS[6] ?? {}
  return {
    status: 'paused' as const,
    current_level: level,
    small_blind,
    big_blind,
    ante,
    seconds_left: 312,
    started_at: start.toISOString(),
  }
}

/** Entries to live tournaments for the first places. */
const TICKETS = [3, 2, 1]

const MINUTES_PLAYED = 130

/** In the order in which they end. */
function drawEntrants({ players, isHouse, isOver, left }: OnlineTournament, random: Random) {
  // The one who signs in as a player has won a ticket to look at.
  const others = accountHolders.filter(
    (person) => !(left && demoAccounts.some((account) => account.name === person.name)),
  )
  // The draw takes place even for a tournament that the house fills, so its use of the shared
  // generator affects the tournaments that follow. The weight of 1000 against 1 puts one player
  // ahead of the rest almost surely.
  const field = drawWeighted(others, (person) => (person.name === 'Павел Ривер' ? 1000 : 1), random)
  // Somebody barred now may still have played in a tournament that is over, but he can't be in one
  // that is open or under way.
  const admitted = field.filter((person) => isOver || !isBarred(person))
  return (isHouse ? houseOf(MAIN_TABLE) : admitted).slice(0, players)
}

/** What a tournament's rows have in common. */
function outline(plan: OnlineTournament) {
  // A buy-in of 2000 in a knockout puts 1000 on each head. Prizes exist just for finished
  // tournaments: 18 players at 1000 pay 18000, which is split into 10800 and 7200. Two tables are
  // opened when players are left in a paused one.
  const { name, start, buyIn, players, isOver = false, left = 0, settings } = plan
  return {
    ...plan,
    isOver,
    left,
    id: idOf('online', name),
    finished: minutesAfter(start, MINUTES_PLAYED),
    // Where heads are hunted, half of each entry lies on one.
    bounty: settings?.tournament_format === 'pko' ? buyIn / 2 : 0,
    prizes: isOver ? SHARES.map((share) => (buyIn * players * share) / 100) : [],
    tables: left
      ? ['Стол 1', 'Стол 2'].map((table) => ({ name: table, id: idOf('table', `${name}: ${table}`) }))
      : [],
  }
}
type Outline = ReturnType<typeof outline>
/**
 * Derived from the function's result, so a column added there reaches the payouts, tickets and
 * movements without a second declaration.
 */
type Entry = ReturnType<typeof enterPlayers>[number]

function enterPlayers(plan: Outline, now: Date, random: Random) {
  const { id, start, players, isOver, left, bounty, prizes, tables } = plan
  return drawEntrants(plan, random).map((person, index) => {
    // In a finished tournament everybody is out, the winner included; in a paused one, those from
    // index left on.
    const isOut = isOver || (left > 0 && index >= left)
    const chips = left ? stackOf(index, left, STACK * players) : STACK
    // Players alternate between the two tables, and seats count from 0: index 5 sits at the second
    // table in seat 2. Twelve players thus fill seats 0 to 5 at both. Where nobody is seated the
    // value is falsy, and spreading it adds no columns.
    const seat = left && !isOut && { table_id: tables[index % 2]?.id ?? '', seat_number: index >> 1 }
    return {
      tournament_id: id,
      player_id: playerId(person.name),
      status: isOut ? ('eliminated' as const) : seat ? ('playing' as const) : ('registered' as const),
      chips: !isOut ? chips : index ? 0 : STACK * players,
      ...seat,
      bounty_value: bounty,
      registered_at: minutesAfter(isOver || left ? start : now, -30 - index * 17).toISOString(),
      ...(isOut && {
        finish_position: index + 1,
        prize_amount: prizes[index] ?? 0,
        eliminated_at: minutesAfter(
          start,
          (isOver ? MINUTES_PLAYED : 78) - (index * 70) / players,
        ).toISOString(),
      }),
    }
  })
}

/**
 * The order of the spreads matters. A paused state replaces the status of registration, and the
 * plan's own settings come last so that they can change the format, the limits or the scheduled
 * start.
 */
function describeTournament(plan: Outline): TablesInsert<'online_poker_tournaments'> {
  const { id, name, start, finished, buyIn, bounty, players, isOver, left, settings } = plan
  return {
    id,
    name,
    tournament_format: 'satellite',
    status: isOver ? 'completed' : 'registration',
    buy_in: buyIn,
    prize_pool: (buyIn - bounty) * players,
    max_players: 27,
    level_duration: LEVEL_SECONDS,
    registration_start: minutesAfter(start, -7 * DAY).toISOString(),
    scheduled_start_at: start.toISOString(),
    created_at: minutesAfter(start, -7 * DAY).toISOString(),
    ...(isOver && { started_at: start.toISOString(), finished_at: finished.toISOString() }),
    ...(left && paused(start)),
    ...settings,
  }
}

function openTables({ id: tournament_id, start, tables }: Outline): TablesInsert<'poker_tables'>[] {
  const { small_blind, big_blind, ante } = paused(start)
  return tables.map((table) => ({
    ...table,
    tournament_id,
    small_blind,
    big_blind,
    ante,
    table_type: 'tournament',
    status: 'playing',
  }))
}

function sharePrizes(
  { id: tournament_id, isOver, left, prizes }: Outline,
  entries: Entry[],
): TablesInsert<'online_poker_tournament_payouts'>[] {
  // A paused tournament shows its percentages without winners or amounts, and one that hasn't
  // begun shows no payouts.
  const shares = left ? LARGE_SHARES : isOver ? SHARES : []
  return shares.map((percentage, index) => ({
    tournament_id,
    position: index + 1,
    percentage,
    ...(isOver && { player_id: entries[index]?.player_id, amount: prizes[index] }),
  }))
}

function handOutTickets(
  { id, finished, isOver, hasTicketsLeft }: Outline,
  entries: Entry[],
  now: Date,
): TablesInsert<'tournament_tickets'>[] {
  // The finished tournament with hasTicketsLeft stops here, so its winners are still without
  // tickets.
  if (!isOver || hasTicketsLeft) return []
  const expires = minutesAfter(finished, 90 * DAY)
  return TICKETS.map((entry_count, index) => ({
    player_id: entries[index]?.player_id ?? '',
    won_from_tournament_id: id,
    finish_position: index + 1,
    entry_count,
    status: expires < now ? 'expired' : 'active',
    issued_at: finished.toISOString(),
    expires_at: expires.toISOString(),
  }))
}

function moveDiamonds({ name, buyIn, finished, prizes }: Outline, entries: Entry[]): Movement[] {
  // A purchase of 2500 comes 45 minutes before the entry fee and covers it, as long as no buy-in
  // in the plan is higher than that.
  const paid = entries.flatMap(({ player_id, registered_at }): Movement[] => {
    const at = new Date(registered_at)
    return [
      {
        player_id,
        amount: 2500,
        transaction_type: 'purchase',
        description: 'Покупка за 500 ₽',
        at: minutesAfter(at, -45),
      },
      {
        player_id,
        amount: -buyIn,
        transaction_type: 'tournament_entry',
        description: `Взнос: ${name}`,
        at,
      },
    ]
  })
  const won = prizes.map((amount, index) => ({
    player_id: entries[index]?.player_id ?? '',
    amount,
    transaction_type: 'tournament_prize' as const,
    description: `Приз: ${name}`,
    at: finished,
  }))
  // Free tournaments take no fee, so their purchases are left out too.
  return [...(buyIn ? paid : []), ...won]
}

/** A tournament as far as it has come by now, by the tables of the database, and what it has done to the wallets. */
export function followOnline(planned: OnlineTournament, now: Date, random: Random) {
  const plan = outline(planned)
  const entries = enterPlayers(plan, now, random)
  return {
    online_poker_tournaments: [describeTournament(plan)],
    online_poker_tournament_levels: LEVELS.map((level) => ({ tournament_id: plan.id, ...level })),
    poker_tables: openTables(plan),
    poker_table_players: entries.flatMap(({ table_id, seat_number = 0, player_id, chips }) =>
      table_id ? [{ table_id, seat_number, player_id, stack: chips }] : [],
    ),
    online_poker_tournament_participants: entries,
    online_poker_tournament_payouts: sharePrizes(plan, entries),
    tournament_tickets: handOutTickets(plan, entries, now),
    movements: moveDiamonds(plan, entries),
  }
}
