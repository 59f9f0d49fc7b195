/*
 * Defines the values a new tournament begins with, the rules it must pass and the shape in which
 * it is sent. The starting values also give the form its type, and the field names for number
 * boxes and switches are derived from that type. Typed numbers pass through `typedNumber`, the
 * whole form through `checkTournament` on submit, and a valid one through `toRecord`. The order of
 * the rules decides which tab opens when several fields are wrong.
 */
import type { FormErrors } from '@mantine/form'
import dayjs from 'dayjs'
import type { Tables } from '@/core/backend/database.types.ts'
import type { StructureLevel } from '@/tournament/structures/levels/levels.ts'
import { refuseSetting, TABLE_SETTINGS } from '../../../table-settings.ts'

type Format = Tables<'online_poker_tournaments'>['tournament_format']

/** What the dialog begins with. */
export const NEW_TOURNAMENT = {
  name: '',
  description: '',
  tournament_format: 'freezeout' as Format,
  /** Local date and time, as a `datetime-local` field holds it. */
  scheduled_start_at: '',
  auto_start: false,
  buy_in: 1000,
  starting_chips: 5000,
  guaranteed_prize_pool: 0,
  min_players: 2,
  max_players: 9,
  players_per_table: 9,
  level_duration: 300,
  action_time_seconds: 30,
  time_bank_initial: 60,
  time_bank_per_level: 5,
  break_interval: 0,
  break_duration: 300,
  rebuy_enabled: false,
  rebuy_cost: 1000,
  rebuy_chips: 5000,
  rebuy_end_level: 6,
  addon_enabled: false,
  addon_cost: 1000,
  addon_chips: 10000,
  addon_level: 6,
  late_registration_enabled: true,
  late_registration_level: 6,
  tickets_for_top: 3,
  levels: [] as StructureLevel[],
}

export type TournamentForm = typeof NEW_TOURNAMENT
/**
 * Maps each field to its own name if its value fits `Value` and to `never` otherwise; indexing by
 * all keys then leaves a union of the names that fit. A number added to `NEW_TOURNAMENT` thus
 * becomes a `NumberField` by itself.
 */
type FieldsOf<Value> = {
  [Name in keyof TournamentForm]: TournamentForm[Name] extends Value ? Name : never
}[keyof TournamentForm]
export type NumberField = FieldsOf<number>
export type SwitchField = FieldsOf<boolean>

/** Emptied, or set to 0, they take their usual value; others then are 0. */
const NEVER_ZERO: readonly NumberField[] = [
  'min_players',
  'max_players',
  'level_duration',
  'action_time_seconds',
  'time_bank_initial',
  'time_bank_per_level',
  'break_duration',
  'late_registration_level',
]

/**
 * An empty or zero `min_players` gives 2, its starting value; `buy_in` gives 0, although it starts
 * at 1000. Any other number passes unchanged, since limits are left to the rules.
 */
export const typedNumber = (field: NumberField, typed: number) =>
  typed || (NEVER_ZERO.includes(field) ? NEW_TOURNAMENT[field] : 0)

/**
 * These are the tab ids used by the dialog, so renaming one means changing it there too.
 */
type FormTab = 'basic' | 'settings' | 'structure' | 'prizes'

/** What keeps the tournament from being made, in the order of the tabs. */
const RULES: readonly [
  tab: FormTab,
  field: keyof TournamentForm,
  isBroken: (form: TournamentForm) => boolean,
  message: string,
][] = [
  ['basic', 'name', ({ name }) => !name.trim(), 'Укажите название турнира'],
  ['basic', 'starting_chips', ({ starting_chips }) => !starting_chips, 'Без фишек играть нельзя'],
  [
    'settings',
    'max_players',
    ({ min_players, max_players }) => max_players < Math.max(2, min_players),
    'Меньше, чем нужно для старта',
  ],
  [
    'settings',
    'action_time_seconds',
    ({ action_time_seconds }) => !!refuseSetting(TABLE_SETTINGS.action_time_seconds, action_time_seconds),
    'От 5 до 300 секунд',
  ],
  [
    'settings',
    'time_bank_initial',
    ({ time_bank_initial }) => !!refuseSetting(TABLE_SETTINGS.time_bank_seconds, time_bank_initial),
    'Не больше 600 секунд',
  ],
  [
    'settings',
    'rebuy_chips',
    ({ rebuy_enabled, rebuy_chips }) => rebuy_enabled && !rebuy_chips,
    'Без фишек играть нельзя',
  ],
  [
    'structure',
    'levels',
    ({ levels }) => !levels.some((row) => !row.is_break),
    'Настройте структуру блайндов',
  ],
]

/**
 * Gives one message per broken rule, keyed by field, and an empty object when all is well. A
 * minimum of 6 with a maximum of 4 yields one error, under `max_players`. Two broken rules for one
 * field would leave only the later message.
 */
export const checkTournament = (form: TournamentForm): FormErrors =>
  Object.fromEntries(
    RULES.filter(([, , isBroken]) => isBroken(form)).map(([, field, , message]) => [field, message]),
  )

/** Where the first wrong field lies. */
export const findWrongTab = (errors: FormErrors) => RULES.find(([, field]) => errors[field])?.[0] ?? 'basic'

/** The record and its levels, as they are stored. */
export function toRecord({ levels, ...settings }: TournamentForm) {
  // An empty description or start is stored as null. The start is read in the browser's time zone
  // and sent as UTC: 18:00 typed at UTC+3 becomes 15:00Z.
  const { description, scheduled_start_at: start } = settings
  return {
    p_tournament: {
      ...settings,
      description: description || null,
      scheduled_start_at: start ? dayjs(start).toISOString() : null,
    },
    p_levels: levels,
  }
}
