import type { Tables } from '../core/backend/database.types.ts'

interface Setting {
  /** What a new table begins with, and what counts where nothing else is known. */
  usual: number | boolean
  /** What a number may be. The database's checks hold the same ranges. */
  range?: readonly [from: number, to: number]
  /** How far a slider goes; more can be typed where tables are opened. */
  slidesTo?: number
  /** At a tournament's table the tournament decides it. */
  isTournaments?: true
}

const AMOUNT = [0, 1_000_000_000] as const
const BLIND = [1, 1_000_000_000] as const

/** How a table is played, by the columns of `poker_tables`. Administrators change it, from the next hand on. */
export const TABLE_SETTINGS = {
  small_blind: { usual: 10, range: BLIND, isTournaments: true },
  big_blind: { usual: 20, range: BLIND, isTournaments: true },
  ante: { usual: 0, range: AMOUNT, isTournaments: true },
  action_time_seconds: { usual: 25, range: [5, 300], slidesTo: 60, isTournaments: true },
  time_bank_seconds: { usual: 30, range: [0, 600], slidesTo: 120, isTournaments: true },
  auto_start_enabled: { usual: true, isTournaments: true },
  auto_start_delay_seconds: { usual: 3, range: [0, 60], slidesTo: 10, isTournaments: true },
  straddle_enabled: { usual: false },
  mississippi_straddle_enabled: { usual: false },
  max_straddle_count: { usual: 1, range: [1, 5] },
  button_ante_enabled: { usual: false },
  button_ante_amount: { usual: 0, range: AMOUNT },
  big_blind_ante_enabled: { usual: false },
  big_blind_ante_amount: { usual: 0, range: AMOUNT },
  bomb_pot_enabled: { usual: false },
  bomb_pot_multiplier: { usual: 2, range: [2, 10] },
  bomb_pot_interval: { usual: 10, range: [3, 30] },
  bomb_pot_double_board: { usual: false },
  run_it_twice_enabled: { usual: false },
  chat_enabled: { usual: true },
  chat_slow_mode: { usual: false },
  chat_slow_mode_interval: { usual: 5, range: [3, 30] },
  rake_percent: { usual: 0, range: [0, 100], slidesTo: 10 },
  rake_cap: { usual: 0, range: AMOUNT },
} satisfies { [Column in keyof Tables<'poker_tables'>]?: Setting }

type SettingColumn = keyof typeof TABLE_SETTINGS
type NameOf<Column extends string> = Column extends `${infer First}_${infer Rest}`
  ? `${First}${Capitalize<NameOf<Rest>>}`
  : Column
type ValueOf<Column extends SettingColumn> = (typeof TABLE_SETTINGS)[Column]['usual'] extends boolean
  ? boolean
  : number

/** The settings as game server and screens name them. */
export type TableSettings = { [Column in SettingColumn as NameOf<Column>]: ValueOf<Column> }
export type TableSettingColumns = { [Column in SettingColumn]: ValueOf<Column> }

const nameOf = (column: string) =>
  column.replace(/_(.)/g, (_, letter: string) => letter.toUpperCase()) as keyof TableSettings

export const SETTINGS = Object.entries<Setting>(TABLE_SETTINGS).map(([column, setting]) => ({
  ...setting,
  column: column as SettingColumn,
  name: nameOf(column),
}))

/** The settings of one table, out of its row; what is missing has its usual value. */
export const settingsOf = (row: Partial<Record<string, unknown>>) =>
  Object.fromEntries(
    SETTINGS.map(({ name, column, usual }) => [name, row[column] ?? usual]),
  ) as unknown as TableSettings

/** Null for an allowed value; otherwise says what is allowed. */
export function refuseSetting({ usual, range }: Pick<Setting, 'usual' | 'range'>, value: unknown) {
  if (!range) return typeof value === typeof usual ? null : 'Да или нет'
  const [from, to] = range
  return Number.isFinite(value) && Number(value) >= from && Number(value) <= to ? null : `От ${from} до ${to}`
}
