/*
 * Lays each row's changes over one running tournament, asks openEntries what a viewer is offered,
 * and compares the answer as a short string. The rows walk the level past the ends of both
 * windows, then vary format, status, fee and the double add-on. A viewer that a row leaves out
 * isn't checked there.
 */
import { expect, it } from 'vitest'
import { type EntryViewer, openEntries } from './entry-windows.ts'

/**
 * Without current_level the level counts as 1. Re-entries end at 6 and add-ons run from 7 to 8, so
 * for club and player the two windows never overlap.
 */
const tournament = {
  status: 'running',
  tournament_format: 'reentry-additional',
  reentry_end_level: 6,
  additional_start_level: 7,
  additional_level: 8,
  additional_fee: 1000,
  additional_x2_enabled: true,
}

const open = (changes: object, viewer: EntryViewer) => {
  const { reentry, addon, doubleAddon } = openEntries({ ...tournament, ...changes }, viewer)
  // A closed window leaves false, which the filter drops: nothing on sale gives ''.
  return [reentry && 're-entry', addon && 'add-on', doubleAddon && 'x2'].filter(Boolean).join(' ')
}

it.each([
  ['the first level', {}, { platform: 're-entry', club: 're-entry', player: 're-entry' }],
  ['the last re-entry level', { current_level: 6 }, { club: 're-entry', player: 're-entry' }],
  [
    'the first add-on level',
    { current_level: 7 },
    { platform: 're-entry add-on x2', club: 'add-on x2', player: 'add-on x2' },
  ],
  ['the last add-on level', { current_level: 8 }, { platform: 're-entry add-on x2', club: 'add-on x2' }],
  ['later', { current_level: 9 }, { platform: 're-entry', club: '', player: '' }],
  ['a freezeout', { tournament_format: 'freezeout' }, { platform: 're-entry', club: '' }],
  ['no format', { tournament_format: null }, { club: '', player: 're-entry' }],
  [
    're-entries without an end',
    { reentry_end_level: 0, current_level: 30 },
    { club: 're-entry', player: '' },
  ],
  ['a pause', { status: 'paused' }, { club: 're-entry', player: 're-entry' }],
  ['a free add-on', { additional_fee: 0, current_level: 7 }, { club: 'add-on x2', player: '' }],
  ['single add-ons', { additional_x2_enabled: false, current_level: 7 }, { club: 'add-on' }],
])('sells at %s', (_, changes, expected) => {
  for (const [viewer, entries] of Object.entries(expected)) {
    // The viewer goes along as the message, as one row checks several.
    expect(open(changes, viewer as EntryViewer), viewer).toBe(entries)
  }
})
