/*
 * Gathers everything the demo shows of online poker: cash tables, tournaments, seated players and
 * wallets. Each planned tournament yields its rows by table, which are joined here with those of
 * the cash tables. Movements of diamonds from all sources are collected before the wallet rows are
 * made from them in one go.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { seededRandom } from '../../src/tournament/seating/seats/fixtures.ts'
import { botSeats } from './bots.ts'
import { MAIN_TABLE } from './hands.ts'
import { followOnline, planOnline } from './online-tournaments.ts'
import { idOf } from './rows.ts'
import { botMoney, byAdministrators, cashGames, walletRows } from './wallets.ts'

/**
 * Columns that a table doesn't mention are left out of its row. The names have to differ, because
 * the ids are derived from them.
 */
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

/** The cash tables, online tournaments with their entries, and what both have done to the players' wallets. */
export function onlineRows(now: Date) {
  // One generator serves the tournaments in the order of their plan and then the cash games.
  // Adding or moving a tournament therefore changes what is drawn after it.
  const random = seededRandom(7)
  const tournaments = planOnline(now).map((plan) => followOnline(plan, now, random))
  const cashTables = CASH_TABLES.map((table) => ({ id: idOf('table', table.name), ...table }))
  // Bots at the cash tables and players of the paused tournament share this list, which must be
  // complete before botMoney reads it.
  const poker_table_players: TablesInsert<'poker_table_players'>[] = [
    ...botSeats(cashTables),
    ...tournaments.flatMap((one) => one.poker_table_players),
  ]
  const movements = [
    ...tournaments.flatMap((one) => one.movements),
    ...cashGames(now, random),
    ...botMoney(now, poker_table_players),
    ...byAdministrators(now),
  ]
  return {
    online_poker_tournaments: tournaments.flatMap((one) => one.online_poker_tournaments),
    poker_tables: [...cashTables, ...tournaments.flatMap((one) => one.poker_tables)],
    poker_table_players,
    online_poker_tournament_levels: tournaments.flatMap((one) => one.online_poker_tournament_levels),
    online_poker_tournament_participants: tournaments.flatMap(
      (one) => one.online_poker_tournament_participants,
    ),
    online_poker_tournament_payouts: tournaments.flatMap((one) => one.online_poker_tournament_payouts),
    tournament_tickets: tournaments.flatMap((one) => one.tournament_tickets),
    ...walletRows(movements),
  }
}
