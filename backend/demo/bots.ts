/*
 * Builds the house players once, when the module loads: two written by hand, the rest with
 * generated nicknames. The list becomes player rows, and whoever has a table is matched by its
 * name to a row of poker_tables to get a seat and a stack. Ids come from the names, so rows built
 * separately agree on who is who.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { generateNicknameForIndex } from '../../src/poker/bots/nicknames.ts'
import { playerId } from './people.ts'
import { idOf } from './rows.ts'

interface Bot {
  name: string
  kind: 'cash' | 'online'
  /** Where the game server plays for it, so that whoever comes there finds a game. */
  table?: string
  seat?: number
  avatar?: string
}

/** How many sit at which table. */
const SEATED = { Разминка: 3, 'Один на один': 2, 'Главный стол': 8 }
const WAITING = 12

/**
 * Steps of 37 from a separate start keep the groups on different indexes: eight from 3000 end at
 * 3259.
 */
const named = (kind: Bot['kind'], count: number, from: number): Bot[] =>
  Array.from({ length: count }, (_, index) => ({ kind, name: generateNicknameForIndex(from + index * 37) }))

/**
 * The first two hold seats 1 and 4 at Разминка, so its three generated ones take 0, 2 and 3.
 */
export const bots: Bot[] = [
  { name: 'Timur_Fox', kind: 'cash', table: 'Разминка', seat: 1, avatar: 'poker-avatar-21' },
  { name: 'LilyAce', kind: 'cash', table: 'Разминка', seat: 4, avatar: 'poker-avatar-17' },
  ...Object.entries(SEATED).flatMap(([table, count], at) =>
    named('cash', count, 1000 * (at + 1)).map((bot, index) => ({
      ...bot,
      table,
      seat: table === 'Разминка' ? ([0, 2, 3][index] ?? 5) : index,
    })),
  ),
  ...named('cash', WAITING, 5000),
  ...named('online', WAITING, 7000),
]

export const houseOf = (table: string) => bots.filter((bot) => bot.table === table)

export const botRows: TablesInsert<'players'>[] = bots.map(({ name, kind, avatar }) => ({
  id: playerId(name),
  name,
  avatar_url: avatar ? `/assets/${avatar}.png` : null,
  bot_kind: kind,
  elo_rating: 1000,
}))

/** Each sits there with as much as the table allows. */
export const botSeats = (tables: TablesInsert<'poker_tables'>[]) =>
  bots.flatMap(({ name, table, seat = 0 }) => {
    // Bots without a table match nothing here and get no row.
    const held = tables.find((one) => one.name === table)
    return held
      ? {
          table_id: idOf('table', held.name),
          player_id: playerId(name),
          seat_number: seat,
          stack: held.max_buy_in ?? 0,
          notes: { isHouse: true },
        }
      : []
  })
