/*
 * Invents the movements of diamonds in the demo and turns them into wallets and transactions. Cash
 * games, bots and administrators each produce the same Movement shape, so their lists can be
 * joined and given to walletRows in one go, which makes a single wallet per person. Balances are
 * not computed here, so each source has to give money before it spends it. The credit balances at
 * the end are separate and do not pass through the wallets.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import type { Random } from '../../src/tournament/seating/seats/chance.ts'
import { bots } from './bots.ts'
import { minutesAfter } from './calendar.ts'
import { MAIN_TABLE } from './hands.ts'
import { accountHolders, playerId } from './people.ts'
import { drawWeighted } from './play.ts'
import { idOf } from './rows.ts'

/**
 * In minutes, the unit minutesAfter takes.
 */
const DAY = 24 * 60

/** Diamonds that come into a wallet or leave it. */
export interface Movement {
  player_id: string
  amount: number
  transaction_type: string
  description: string
  at: Date
}

/** The database keeps the wallets by them. */
export function walletRows(movements: Movement[]) {
  // Wallets and transactions compute the id in the same way, so they match without a lookup.
  const walletId = (player: string) => idOf('wallet', player)
  const owners = [...new Set(movements.map(({ player_id }) => player_id))]
  // Transactions come out oldest first. The sort reorders the array that was passed in, and it is
  // stable: movements of the same minute keep their given order, which botMoney relies on.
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

/** Evenings at the main table. What one of two has won there, the other has lost. */
export function cashGames(now: Date, random: Random): Movement[] {
  // Thirteen drawn players and a fixed one make fourteen, an even number, so the last winner also
  // has his counterpart.
  const evenings = [...drawWeighted(accountHolders, () => 1, random).slice(0, 13), { name: 'Павел Ривер' }]
  let won = 0
  return evenings.flatMap(({ name }, index) => {
    const at = minutesAfter(now, -(3 + index * 2) * DAY)
    // Even positions draw a result from 0 to 1000 in steps of 50, odd ones negate the one before.
    // A draw of 0.62 gives 600, so the pair cashes out 1600 and 400. The cap of 1000 equals the
    // buy-in, so a cash-out cannot fall below zero.
    won = index % 2 ? -won : Math.round(random() * 20) * 50
    const player_id = playerId(name)
    // The bonus comes five minutes before the buy-in, which spends exactly that amount.
    return [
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
    ]
  })
}

/** What bots begin with, and what they have brought to their tables. */
export const botMoney = (now: Date, seats: TablesInsert<'poker_table_players'>[]): Movement[] =>
  bots.flatMap(({ name, kind, table }) => {
    const player_id = playerId(name)
    const at = minutesAfter(now, -60)
    // The buy-in is read from the seat, so the amount leaving the wallet equals the stack on the
    // table.
    const seat = seats.find((one) => one.player_id === player_id)
    const given = {
      player_id,
      amount: 100_000,
      transaction_type: 'purchase',
      description: 'Стартовые алмазы бота',
      at,
    }
    const brought = {
      player_id,
      amount: -(seat?.stack ?? 0),
      transaction_type: 'cash_game_buyin',
      description: `Бай-ин: ${table}`,
      at,
    }
    // Both movements bear the same time, so the gift must stand before the buy-in it pays for.
    return [...(kind === 'cash' ? [given] : []), ...(seat ? [brought] : [])]
  })

/**
 * The order of the list is the order in time, from 300 minutes ago to 140 in steps of 40. It has
 * to stay so: the entry fee spends the compensation before it, and the refund follows the fee.
 */
export const byAdministrators = (now: Date): Movement[] =>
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

/**
 * Multiplying by 7 modulo 11 scatters the balances without chance: 10000, 13500, 11500, 15000 and
 * so on. The first eleven differ, then the sequence repeats.
 */
export const creditRows = (): TablesInsert<'player_balances'>[] =>
  accountHolders.slice(0, 15).map(({ name }, index) => ({
    player_id: playerId(name),
    balance: 10_000 + 500 * ((index * 7) % 11),
  }))
