/*
 * Translates table settings between the clients' names and the columns of poker_tables, both ways,
 * from one list. readSettings checks what was sent and answers with the columns to change or with
 * a refusal; settingsOf reads a stored table back.
 */
import type { Tables } from '../../src/core/backend/database.types.ts'
import type { TableSettings } from '../../src/poker/protocol.ts'

type Column = keyof Tables<'poker_tables'>

/** Each setting's column, and the range of a number. */
const SETTINGS: { [Name in keyof TableSettings]: [column: Column, from?: number, to?: number] } = {
  smallBlind: ['small_blind', 1, 1_000_000],
  bigBlind: ['big_blind', 1, 1_000_000],
  ante: ['ante', 0, 1_000_000],
  actionTimeSeconds: ['action_time_seconds', 5, 60],
  timeBankSeconds: ['time_bank_seconds', 0, 120],
  straddleEnabled: ['straddle_enabled'],
  mississippiStraddleEnabled: ['mississippi_straddle_enabled'],
  maxStraddleCount: ['max_straddle_count', 1, 5],
  buttonAnteEnabled: ['button_ante_enabled'],
  buttonAnteAmount: ['button_ante_amount', 0, 1_000_000],
  bigBlindAnteEnabled: ['big_blind_ante_enabled'],
  bigBlindAnteAmount: ['big_blind_ante_amount', 0, 1_000_000],
  bombPotEnabled: ['bomb_pot_enabled'],
  bombPotMultiplier: ['bomb_pot_multiplier', 2, 10],
  bombPotInterval: ['bomb_pot_interval', 3, 30],
  bombPotDoubleBoard: ['bomb_pot_double_board'],
  chatEnabled: ['chat_enabled'],
  chatSlowMode: ['chat_slow_mode'],
  chatSlowModeInterval: ['chat_slow_mode_interval', 3, 30],
  runItTwiceEnabled: ['run_it_twice_enabled'],
  rakePercent: ['rake_percent', 0, 100],
  rakeCap: ['rake_cap', 0, 1_000_000],
  autoStartEnabled: ['auto_start_enabled'],
  autoStartDelaySeconds: ['auto_start_delay_seconds', 1, 10],
}

/**
 * A setting without a range must be a real boolean. Otherwise Number.isFinite refuses texts
 * without converting them, so '5' is not taken for 5; both ends of the range count.
 */
const isWithin = (value: unknown, from: number | undefined, to = 0) =>
  from === undefined
    ? typeof value === 'boolean'
    : Number.isFinite(value) && Number(value) >= from && Number(value) <= to

/** The changed columns, or in words why the settings can't be so. */
export function readSettings(settings: Record<string, unknown>): Partial<Tables<'poker_tables'>> | string {
  const changes: Record<string, unknown> = {}
  for (const [name, [column, from, to]] of Object.entries(SETTINGS)) {
    const value = settings[name]
    if (value === undefined) continue
    if (!isWithin(value, from, to)) return `Настройка вне допустимого: ${name}`
    // Rounded after the check, which can't lead out of a range with whole ends: 59.6 becomes 60.
    // Only the rake keeps its fraction, such as 2.5 percent.
    changes[column] = typeof value === 'number' && column !== 'rake_percent' ? Math.round(value) : value
  }
  const { smallBlind, bigBlind } = settings
  // Compares with NaN, and so refuses nothing, if either blind is missing: pass both to have them
  // checked, as the table does by merging in its current settings.
  if (Number(smallBlind) > Number(bigBlind)) return 'Малый блайнд больше большого'
  return changes
}

export const settingsOf = (record: Tables<'poker_tables'>) =>
  Object.fromEntries(
    Object.entries(SETTINGS).map(([name, [column]]) => [name, record[column]]),
  ) as unknown as TableSettings
