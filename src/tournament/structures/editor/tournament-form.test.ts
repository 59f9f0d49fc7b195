/*
 * Follows a tournament's settings from the editor's form to stored columns and back, mostly
 * without mocks or a database, on plain objects. The cases build a valid form, turn it into a row,
 * and read the row into a form again, so both directions have to agree on what a format leaves
 * empty. The rest covers what happens before saving: typed numbers, validation, templates, the
 * add-on switch and the search for altered columns.
 */
import { describe, expect, it } from 'vitest'
import type { Tables } from '@/core/backend/database.types.ts'
import {
  applyTemplate,
  changedColumns,
  formToNewTournament,
  formToTournament,
  NEW_TOURNAMENT,
  switchAddon,
  type TournamentForm,
  tournamentToForm,
  typedNumber,
  validateTournament,
  withoutTemplate,
} from './tournament-form.ts'

/**
 * The defaults alone fail validation, having neither name nor start, so both are filled in here.
 * The changes are spread last and win over them.
 */
const filled = (changes: Partial<TournamentForm> = {}): TournamentForm => ({
  ...NEW_TOURNAMENT,
  name: 'Пятница',
  start_time: '2030-05-17T19:00',
  ...changes,
})

/**
 * The base row comes from the conversion under test and is that of a freezeout, so its entry and
 * add-on columns are empty unless the given row sets them.
 */
const stored = (row: Partial<Tables<'tournaments'>>) =>
  ({ ...formToNewTournament(filled(), null), ...row }) as Tables<'tournaments'>

const NO_ADDON = {
  additional_fee: 0,
  additional_chips: 0,
  additional_start_level: null,
  additional_level: null,
  additional_x2_enabled: false,
}
const REENTRY = { reentry_fee: 1000, reentry_chips: 10000, reentry_end_level: 6 }
const ADDON = {
  additional_fee: 1000,
  additional_chips: 15000,
  additional_start_level: 7,
  additional_level: 8,
}

describe('what is stored', () => {
  it.each<[string, Partial<TournamentForm>, object]>([
    [
      'a freezeout sells no entries',
      { additional_x2_enabled: true },
      { reentry_fee: 0, reentry_chips: 0, reentry_end_level: null, ...NO_ADDON, knockout_bounty: 0 },
    ],
    [
      're-entries without an add-on',
      { tournament_format: 'reentry-additional', addon_enabled: false },
      { ...REENTRY, ...NO_ADDON, knockout_bounty: 0 },
    ],
    [
      'a knockout with everything',
      { tournament_format: 'knockout' },
      { ...REENTRY, ...ADDON, knockout_bounty: 50 },
    ],
  ])('%s', (_, changes, columns) => {
    // A round trip has to end in the same row. The form shows a new tournament's values where the
    // format stores nothing, and saving must empty them again. The switch itself is no column: it
    // is worked out anew from the add-on's fee and last level.
    const form = filled(changes)
    const row = formToTournament(form)
    expect(row).toMatchObject(columns)
    expect(row).not.toHaveProperty('addon_enabled')
    expect(formToTournament(tournamentToForm(stored(row)))).toEqual(row)
  })

  it('is the instant that was meant, by the clock of the device or of the place', () => {
    const { start_time } = formToTournament(filled())
    // Month 4 is May, as `Date` counts months from zero. Without a zone in the form, the device's
    // clock decides, so this holds wherever the test runs.
    expect(start_time).toBe(new Date(2030, 4, 17, 19).toISOString())
    expect(tournamentToForm(stored({ start_time })).start_time).toBe('2030-05-17T19:00')

    // Vladivostok is ten hours ahead of UTC: 19:00 there is 09:00Z, whatever the device's own
    // zone.
    const there = formToTournament(filled({ time_zone: 'Asia/Vladivostok' }))
    expect(there).toMatchObject({ start_time: '2030-05-17T09:00:00.000Z', time_zone: 'Asia/Vladivostok' })
    expect(tournamentToForm(stored(there)).start_time).toBe('2030-05-17T19:00')
  })

  it('never touches the clock of a tournament that exists', () => {
    // An edit must leave out the level's length, or saving would disturb a running clock. Only a
    // new row gets it, together with an equal remaining time.
    expect(formToTournament(filled())).not.toHaveProperty('timer_duration')
    expect(formToNewTournament(filled({ timer_duration: 900 }), 'club')).toMatchObject({
      clan_id: 'club',
      status: 'scheduled',
      timer_duration: 900,
      timer_remaining: 900,
    })
  })
})

it('reads a tournament from before the present columns', () => {
  // The present fee columns are 0 here, so the values have to come from the older ones. The
  // add-on's fee of 900 is enough to turn its switch on.
  const form = tournamentToForm(
    stored({
      tournament_format: 'rebuy',
      participation_fee: 0,
      buy_in: 1500,
      rebuy_cost: 700,
      rebuy_end_level: 4,
      addon_cost: 900,
    }),
  )
  expect(form).toMatchObject({
    participation_fee: 1500,
    reentry_fee: 700,
    reentry_end_level: 4,
    addon_enabled: true,
    additional_fee: 900,
  })
})

it('takes the usual value for an emptied number, and leaves a negative one to the check', () => {
  // The fallback applies to whatever is falsy, so 0 and an empty text give the default, while -5
  // passes through for validation to refuse.
  expect(typedNumber('max_players', '0')).toBe(9)
  expect(typedNumber('additional_chips', '')).toBe(15000)
  expect(typedNumber('participation_fee', '-5')).toBe(-5)
})

it('names everything that is missing, the start time last', () => {
  expect(validateTournament(filled())).toEqual({})
  // Zero players stands for no limit and is valid; only a negative number is an error.
  expect(validateTournament(filled({ max_players: 0 }))).toEqual({})
  // A name of blanks counts as empty, since it is trimmed. The keys come in the order of the
  // rules, which this comparison fixes too.
  const broken = { name: ' ', participation_fee: -5, starting_chips: 0, max_players: -1 }
  expect(Object.keys(validateTournament({ ...NEW_TOURNAMENT, ...broken }))).toEqual([
    'name',
    'participation_fee',
    'starting_chips',
    'max_players',
    'start_time',
  ])
})

it('writes only what an edit changed', () => {
  const form = filled({ tournament_format: 'reentry-additional' })
  expect(changedColumns(form, { ...form })).toEqual({})
  // Switching the add-on off shows only through the columns it empties. The doubling was false
  // before and stays false, so it isn't listed.
  expect(changedColumns(form, { ...form, max_players: 40, addon_enabled: false })).toEqual({
    max_players: 40,
    additional_fee: 0,
    additional_chips: 0,
    additional_start_level: null,
    additional_level: null,
  })
})

it('lets a template replace what it knows, zeros included', () => {
  const template = {
    name: '',
    description: 'Каждую пятницу',
    tournament_format: 'knockout',
    reentry_end_level: 0,
    addon_enabled: false,
    additional_start_level: null,
    additional_level: 5,
    id: 'template',
  } as Tables<'tournament_templates'>
  // The template has no first add-on level, so the form's usual 7 is capped at the template's last
  // level: min(7, 5) = 5.
  const before = filled({ is_published: true })
  const form = applyTemplate(before, template)
  expect(form).toMatchObject({
    name: 'Пятница',
    description: 'Каждую пятницу',
    tournament_format: 'knockout',
    reentry_end_level: 0,
    addon_enabled: false,
    additional_start_level: 5,
    is_published: true,
  })
  expect(form).not.toHaveProperty('id')

  // The wrong one, tapped first, leaves nothing behind but what was typed since.
  const typed = { ...form, max_players: 40 }
  // An empty description in a template keeps the form's, so the first template's text would
  // survive if it weren't taken back before the second is applied.
  const next = applyTemplate(withoutTemplate(typed, before, form), { ...template, description: '' })
  expect(next).toMatchObject({ name: 'Пятница', description: '' })
  expect(withoutTemplate(typed, before, form)).toEqual({ ...before, max_players: 40 })
})

it('offers an add-on that can be bought when one is switched on that nobody has described', () => {
  // Fee and last level are both 0, which is what calls for the defaults; the first level of 7
  // doesn't count. A fee of 500 alone is enough to keep the form's own values.
  const empty = filled({ ...NO_ADDON, additional_start_level: 7, additional_level: 0, addon_enabled: false })
  const { additional_fee, additional_chips, additional_level } = NEW_TOURNAMENT
  expect(switchAddon(empty, true)).toMatchObject({ additional_fee, additional_chips, additional_level })
  expect(switchAddon({ ...empty, additional_fee: 500 }, true)).toEqual({ addon_enabled: true })
})
