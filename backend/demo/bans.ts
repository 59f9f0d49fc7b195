/*
 * Turns one small list of bans into rows for poker_bans, and answers from the same list whether
 * somebody is barred.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { minutesAfter } from './calendar.ts'
import { playerId } from './people.ts'

/**
 * Without hours a ban has no end; a negative figure means it has already run out.
 */
const BANS: { name: string; reason: string; hours?: number }[] = [
  { name: 'Гоша Рейз', reason: 'Оскорбления в чате', hours: 1 },
  { name: 'Стас Баббл', reason: 'Сговор за столом' },
  { name: 'Толя Анте', reason: 'Затягивал время', hours: -2 },
]

/** Whether somebody may play online now. */
export const isBarred = (person: { name: string }) =>
  BANS.some(({ name, hours = 1 }) => name === person.name && hours > 0)

/**
 * Every ban began three hours ago, so one with -2 hours lasted a single hour.
 */
export const banRows = (now: Date): TablesInsert<'poker_bans'>[] =>
  BANS.map(({ name, reason, hours }) => ({
    player_id: playerId(name),
    reason,
    banned_at: minutesAfter(now, -180).toISOString(),
    expires_at: hours === undefined ? null : minutesAfter(now, hours * 60).toISOString(),
  }))
