import dayjs from 'dayjs'
import timezone from 'dayjs/plugin/timezone'
import utc from 'dayjs/plugin/utc'
import type { Tables } from '@/core/backend/database.types.ts'
import { deviceZone } from '@/core/device/time-zone.ts'
import { wholeNumber } from '@/ui/inputs/typed-number.ts'
import { knownZone } from '@/ui/text/place-time.ts'
import {
  addonChips,
  addonFee,
  entryFee,
  lastAddonLevel,
  lastReentryLevel,
  reentryChips,
  reentryFee,
} from '../../record/fields.ts'
import { allowsReentry, isKnockout, unusedSettings } from '../../record/formats.ts'

dayjs.extend(utc)
dayjs.extend(timezone)

type Tournament = Omit<Tables<'tournaments'>, 'id'>

/** A stored tournament, or a copy that is to become one. */
export type EditedTournament = Tournament & { id?: string; copied_from?: string }

type Template = Tables<'tournament_templates'>

/** What the tournament editor holds. Settings that the format hides keep their values until it is saved. */
export interface TournamentForm {
  name: string
  description: string
  /** Date and time where it is played, as a `datetime-local` field holds them. */
  start_time: string
  /** By whose clock; null as long as nobody has typed a start. */
  time_zone: string | null
  tournament_format: NonNullable<Tournament['tournament_format']>
  participation_fee: number
  starting_chips: number
  /** 0 for no limit. */
  max_players: number
  reentry_fee: number
  reentry_chips: number
  reentry_end_level: number
  /** Whether the tournament has an add-on; only the form knows this switch. */
  addon_enabled: boolean
  additional_fee: number
  additional_chips: number
  additional_start_level: number
  additional_level: number
  additional_x2_enabled: boolean
  knockout_bounty: number
  break_start_level: number
  timer_duration: number
  background_image_url: string
  voice_control_enabled: boolean
  is_published: boolean
}

export const NEW_TOURNAMENT: TournamentForm = {
  name: '',
  description: '',
  start_time: '',
  time_zone: null,
  tournament_format: 'freezeout',
  participation_fee: 1000,
  starting_chips: 10000,
  max_players: 9,
  reentry_fee: 1000,
  reentry_chips: 10000,
  reentry_end_level: 6,
  addon_enabled: true,
  additional_fee: 1000,
  additional_chips: 15000,
  additional_start_level: 7,
  additional_level: 8,
  additional_x2_enabled: false,
  knockout_bounty: 50,
  break_start_level: 4,
  timer_duration: 1200,
  background_image_url: '',
  voice_control_enabled: false,
  is_published: false,
}

const LOCAL_TIME = 'YYYY-MM-DDTHH:mm'

/** Older tournaments have no zone: they are shown, and typed anew, by this device's clock. */
export const zoneOf = ({ time_zone }: Pick<Tournament, 'time_zone'>) =>
  time_zone ? knownZone(time_zone) : deviceZone()

/** A stored instant by the clock of a zone; a shorter text is such a local time already. */
const toLocalTime = (stored: string, zone: string) =>
  stored.length > LOCAL_TIME.length && dayjs(stored).isValid()
    ? dayjs(stored).tz(zone).format(LOCAL_TIME)
    : stored

/**
 * The settings of a stored tournament. What its format doesn't use is stored empty, so the form offers a new
 * tournament's values there, ready for a change of format. Saving the form untouched leaves the tournament as it was.
 */
export function tournamentToForm(tournament: Tournament): TournamentForm {
  const format = tournament.tournament_format ?? 'freezeout'
  const hasReentry = allowsReentry(format)
  const hasAddon = hasReentry && (addonFee(tournament) > 0 || lastAddonLevel(tournament) > 0)
  return {
    ...NEW_TOURNAMENT,
    name: tournament.name,
    description: tournament.description ?? '',
    start_time: toLocalTime(tournament.start_time, zoneOf(tournament)),
    time_zone: tournament.time_zone,
    tournament_format: format,
    participation_fee: entryFee(tournament),
    starting_chips: tournament.starting_chips,
    max_players: tournament.max_players ?? 0,
    ...(hasReentry && {
      reentry_fee: reentryFee(tournament),
      reentry_chips: reentryChips(tournament),
      reentry_end_level: lastReentryLevel(tournament),
    }),
    addon_enabled: hasAddon,
    ...(hasAddon && {
      additional_fee: addonFee(tournament),
      additional_chips: addonChips(tournament),
      additional_start_level: tournament.additional_start_level ?? 1,
      additional_level: lastAddonLevel(tournament),
      additional_x2_enabled: tournament.additional_x2_enabled,
    }),
    ...(isKnockout(format) && { knockout_bounty: tournament.knockout_bounty ?? 0 }),
    break_start_level: tournament.break_start_level ?? NEW_TOURNAMENT.break_start_level,
    timer_duration: tournament.timer_duration ?? NEW_TOURNAMENT.timer_duration,
    background_image_url: tournament.background_image_url ?? '',
    voice_control_enabled: tournament.voice_control_enabled,
    is_published: tournament.is_published,
  }
}

const { additional_fee, additional_chips, additional_start_level, additional_level } = NEW_TOURNAMENT
const NEW_ADDON = { additional_fee, additional_chips, additional_start_level, additional_level }

/** An add-on without a price and a last level would be none: switched on, it begins as a new tournament's. */
export const switchAddon = (form: TournamentForm, addon_enabled: boolean): Partial<TournamentForm> => ({
  addon_enabled,
  ...(addon_enabled && !form.additional_fee && !form.additional_level && NEW_ADDON),
})

/** A template may know only the add-on's last level: then it opens at that level at the latest. */
const firstAddonLevel = (usual: number, last: number) => (last > 0 ? Math.min(usual, last) : usual)

/** Everything that a template says replaces what the form says, zeros included. */
export const applyTemplate = (form: TournamentForm, template: Template): TournamentForm => ({
  ...form,
  name: template.name || form.name,
  description: template.description || form.description,
  tournament_format: template.tournament_format,
  participation_fee: template.participation_fee,
  starting_chips: template.starting_chips,
  max_players: template.max_players,
  reentry_fee: template.reentry_fee,
  reentry_chips: template.reentry_chips,
  reentry_end_level: template.reentry_end_level,
  addon_enabled: template.addon_enabled,
  additional_fee: template.additional_fee,
  additional_chips: template.additional_chips,
  additional_start_level:
    template.additional_start_level ??
    firstAddonLevel(form.additional_start_level, template.additional_level),
  additional_level: template.additional_level,
  additional_x2_enabled: template.additional_x2_enabled ?? form.additional_x2_enabled,
  knockout_bounty: template.knockout_bounty,
  timer_duration: template.timer_duration,
})

/** What a template has filled in and nobody has touched since: the next one doesn't begin with it. */
export const withoutTemplate = (form: TournamentForm, before: TournamentForm, after: TournamentForm) =>
  Object.fromEntries(
    (Object.keys(form) as (keyof TournamentForm)[]).map((name) => [
      name,
      form[name] === after[name] ? before[name] : form[name],
    ]),
  ) as unknown as TournamentForm

const FEE = { min: 0, step: 100 }
const STACK = { min: 1000, step: 1000 }
const LEVEL = { min: 1, max: 30 }

/** The form's number fields with the range of their spin buttons, which doesn't bind what is typed. */
export const NUMBER_FIELDS = {
  max_players: { min: 2, max: 200 },
  participation_fee: FEE,
  starting_chips: STACK,
  knockout_bounty: { min: 1, step: 10 },
  reentry_fee: FEE,
  reentry_chips: STACK,
  reentry_end_level: LEVEL,
  additional_fee: FEE,
  additional_chips: STACK,
  additional_start_level: LEVEL,
  additional_level: LEVEL,
} satisfies Partial<Record<keyof TournamentForm, { min: number; max?: number; step?: number }>>

export type NumberField = keyof typeof NUMBER_FIELDS

/** The value for what was typed into a number field: nothing, or 0, is a new tournament's usual value. */
export const typedNumber = (field: NumberField, typed: string | number) =>
  wholeNumber(typed) || NEW_TOURNAMENT[field]

export type FormErrors = Partial<Record<keyof TournamentForm, string>>

/** What keeps the tournament from being saved, by field. */
export function validateTournament(form: TournamentForm, isOver = false): FormErrors {
  const rules: [field: keyof TournamentForm, isBroken: boolean, message: string][] = [
    ['name', !form.name.trim(), 'Название мероприятия обязательно'],
    ['participation_fee', form.participation_fee <= 0, 'Организационный взнос должен быть больше 0'],
    ['starting_chips', form.starting_chips <= 0, 'Количество стартового инвентаря должно быть больше 0'],
    ['max_players', form.max_players < 0, 'Максимальное количество участников должно быть больше 0'],
    ['start_time', !dayjs(form.start_time).isValid(), 'Время начала обязательно'],
  ]
  // Of one that is over only the words can be put right.
  const broken = rules.filter(([field, isBroken]) => isBroken && (field === 'name' || !isOver))
  return Object.fromEntries(broken.map(([field, , text]) => [field, text]))
}

/**
 * The settings as columns. The level's length is the clock's, which may well be running while
 * its tournament is edited.
 */
export function formToTournament({ addon_enabled, timer_duration, ...settings }: TournamentForm) {
  return {
    ...settings,
    start_time: dayjs.tz(settings.start_time, zoneOf(settings)).toISOString(),
    background_image_url: settings.background_image_url || null,
    ...unusedSettings(settings.tournament_format, addon_enabled),
  }
}

/** The row of a new tournament; one without a club is the platform's. */
export const formToNewTournament = (form: TournamentForm, clubId: string | null) => ({
  ...formToTournament(form),
  clan_id: clubId,
  status: 'scheduled' as const,
  timer_duration: form.timer_duration,
  timer_remaining: form.timer_duration,
})

/** The columns that an edit altered. The others are not written, as somebody else may have changed them meanwhile. */
export function changedColumns(before: TournamentForm, after: TournamentForm) {
  const old = new Map<string, unknown>(Object.entries(formToTournament(before)))
  return Object.fromEntries(
    Object.entries(formToTournament(after)).filter(([column, value]) => value !== old.get(column)),
  ) as Partial<ReturnType<typeof formToTournament>>
}

/** The same columns as a stored tournament has them. */
export const pickColumns = (tournament: Tournament, columns: object) =>
  Object.fromEntries(Object.entries(tournament).filter(([column]) => column in columns))
