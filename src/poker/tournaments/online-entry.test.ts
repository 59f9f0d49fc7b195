/*
 * Runs `findEntryStep` over a table of cases. Each row lays its changes over `OPEN`, a free
 * tournament in registration with 3 of 9 places taken, and names the step expected for the
 * player's own status.
 */
import { expect, it } from 'vitest'
import { type EntryRules, findEntryStep, type OwnStatus } from './online-entry.ts'

const OPEN: EntryRules = {
  status: 'registration',
  buy_in: 0,
  max_players: 9,
  entry_count: 3,
  current_level: null,
  late_registration_enabled: true,
  late_registration_level: 2,
  is_entry_closed: false,
  is_in_money: false,
  is_ending: false,
  is_tried_out: false,
  rebuy_enabled: false,
}
/**
 * Level 2 is the last that takes late entries, as the limit itself still counts; the row with
 * level 3 can only watch.
 */
const RUNNING: Partial<EntryRules> = { status: 'running', current_level: 2 }
/**
 * With 9 of 9 nobody new gets in, but who is registered keeps his step, since his own status is
 * looked at first.
 */
const IS_FULL = { entry_count: 9 }

// Later keys win in a spread: `final_table` after `RUNNING` replaces just the status and keeps
// level 2, so the row shows that the status alone rules out a late entry.
it.each<[string | null, OwnStatus, Partial<EntryRules>]>([
  ['register free', null, {}],
  ['register', null, { buy_in: 500 }],
  [null, null, IS_FULL],
  ['tried out', null, { is_tried_out: true }],
  ['watch', null, { ...RUNNING, is_tried_out: true }],
  ['registered', 'registered', IS_FULL],
  ['register free', null, { status: 'late_registration' }],
  ['register late', null, RUNNING],
  ['watch', null, { ...RUNNING, current_level: 3 }],
  ['watch', null, { ...RUNNING, is_entry_closed: true }],
  ['watch', null, { ...RUNNING, is_in_money: true }],
  ['wait for a rebuy', null, { ...RUNNING, is_in_money: true, rebuy_enabled: true }],
  ['watch', null, { ...RUNNING, status: 'paused', is_ending: true }],
  ['watch', null, { ...RUNNING, ...IS_FULL }],
  ['watch', null, { ...RUNNING, status: 'final_table' }],
  ['register late', null, { status: 'starting' }],
  ['enter table', 'registered', RUNNING],
  ['enter table', 'playing', { ...RUNNING, status: 'paused' }],
  ['eliminated', 'eliminated', { ...RUNNING, status: 'break' }],
  [null, 'eliminated', { status: 'completed' }],
])('offers %s to somebody %s: %o', (step, own, change) => {
  expect(findEntryStep({ ...OPEN, ...change }, own)).toBe(step)
})
