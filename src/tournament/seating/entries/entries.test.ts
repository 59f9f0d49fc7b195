/*
 * Checks the columns that an operation on an entry writes, how a double add-on request is told
 * from the others, and what confirming a player does to his stack. Requests are built with
 * ENTRY_REQUESTS, so what a player's screen writes is tested together with the code that reads it.
 * The table of cases runs through `changeEntry`, and the tests after it cover the return to play
 * and the fallback stacks.
 */
import { describe, expect, it } from 'vitest'
import { makeEntry, type TestEntry } from '../seats/fixtures.ts'
import {
  changeEntry,
  confirmEntry,
  ENTRY_REQUESTS,
  type EntryOperation,
  isDoubleAddonRequest,
  requestedSets,
} from './entries.ts'

const AT = '2026-03-01T18:00:00Z'
const tournament = { reentry_chips: 5000, additional_chips: 10_000 }

/**
 * `both` and `double` differ only in `pending_reentry`: the time of a re-entry stands in each.
 */
const asked = {
  reentry: ENTRY_REQUESTS.reentry(AT),
  addon: ENTRY_REQUESTS.addon(AT),
  both: ENTRY_REQUESTS.reentryAndAddon(AT),
  double: ENTRY_REQUESTS.doubleAddon(AT),
}
const noReentry = { pending_reentry: false, pending_reentry_at: null }
/**
 * Leaves out `pending_reentry_at`, which an answered add-on clears only if no re-entry is still
 * asked for. Rows with `asked.double` therefore add it, and those with `asked.both` don't.
 */
const noAddon = { pending_addon: false, pending_addon_at: null }

/**
 * Operation, what is special about the entry, and the whole change expected. Taking back a
 * re-entry from 3000 chips gives 3000 − 5000, which stops at 0; with no re-entry to take back the
 * count stays 0 and so the 3000 stay. Two cancelled add-ons take 2 × 10,000 from 25,000.
 */
const cases: [EntryOperation, Partial<TestEntry>, object][] = [
  ['addReentry', { chips: 3000 }, { reentries: 1, chips: 8000 }],
  ['undoReentry', { chips: 3000, reentries: 1 }, { reentries: 0, chips: 0 }],
  ['undoReentry', { chips: 3000 }, { reentries: 0, chips: 3000 }],
  ['addAddon', { chips: 2000 }, { additional_sets: 1, chips: 12_000 }],
  ['addDoubleAddon', { chips: 2000 }, { additional_sets: 2, chips: 22_000 }],
  ['cancelAddons', { chips: 25_000, additional_sets: 2 }, { additional_sets: 0, chips: 5000 }],
  ['addReentryAndAddon', { chips: 0 }, { reentries: 1, additional_sets: 1, chips: 15_000 }],
  // The counters of an old entry stand in the older columns.
  ['addReentry', { chips: 0, reentries: 0, rebuys: 2 }, { reentries: 3, chips: 5000 }],
  // Who asked for what the director gives him isn't left asking.
  ['addReentry', { chips: 0, ...asked.both }, { reentries: 1, chips: 5000, ...noReentry }],

  ['confirmReentryRequest', { chips: 0, ...asked.reentry }, { reentries: 1, chips: 5000, ...noReentry }],
  ['confirmReentryRequest', { chips: 0, ...asked.both }, { reentries: 1, chips: 5000, ...noReentry }],
  [
    'confirmAddonRequest',
    { chips: 2000, ...asked.double },
    { additional_sets: 2, chips: 22_000, ...noAddon, pending_reentry_at: null },
  ],
  ['confirmAddonRequest', { chips: 0, ...asked.both }, { additional_sets: 1, chips: 10_000, ...noAddon }],
  [
    'confirmRequests',
    { chips: 0, ...asked.both },
    { reentries: 1, additional_sets: 1, chips: 15_000, ...noReentry, ...noAddon },
  ],
  ['rejectReentryRequest', asked.reentry, noReentry],
  ['rejectReentryRequest', { status: 'eliminated', ...asked.both }, { ...noReentry, ...noAddon }],
  ['rejectAddonRequest', asked.both, noAddon],
  ['rejectAddonRequest', asked.double, { ...noAddon, pending_reentry_at: null }],
  ['rejectRequests', asked.both, { ...noReentry, ...noAddon }],
]

describe('entry operations', () => {
  it.each(cases)('%s of %j writes %j', (operation, given, written) => {
    expect(changeEntry(makeEntry('player', given), tournament, operation)).toEqual(written)
  })

  it('brings a player who was out back into play with his re-entry', () => {
    const out = { status: 'eliminated', chips: 0, final_position: 7, eliminated_at: AT, ...asked.reentry }
    // Compares only the return to play and the stack: the change also holds `reentries` and the
    // cleared request, which `toMatchObject` lets pass.
    expect(changeEntry(makeEntry('player', out), tournament, 'confirmReentryRequest')).toMatchObject({
      status: 'playing',
      chips: 5000,
      final_position: null,
      eliminated_at: null,
      seat_number: null,
    })
  })

  it('grants the usual stack where the tournament names none', () => {
    const entry = makeEntry('player', { chips: 0, ...asked.reentry })
    expect(changeEntry(entry, {}, 'confirmReentryRequest', 10_000).chips).toBe(10_000)
    expect(changeEntry(entry, {}, 'addReentry').chips).toBe(0)
    // A `reentry_chips` of 0 counts as not named, and the older `rebuy_chips` goes before the
    // usual stack: 700, not 10,000.
    expect(changeEntry(entry, { reentry_chips: 0, rebuy_chips: 700 }, 'addReentry', 10_000).chips).toBe(700)
  })
})

it('tells a double add-on from a single one', () => {
  const read = (request: object) => {
    const entry = makeEntry('player', request)
    return [isDoubleAddonRequest(entry), requestedSets(entry)]
  }
  expect(read(asked.double)).toEqual([true, 2])
  expect(read(asked.addon)).toEqual([false, 1])
  // Here the re-entry is really asked for, so its time marks nothing and one set is meant.
  expect(read(asked.both)).toEqual([false, 1])
  expect(read(asked.reentry)).toEqual([false, 0])
})

it('leaves the stack of a player who is confirmed, unless he has none or all start afresh', () => {
  const start = { starting_chips: 10_000 }
  // No `chips` key may appear here, or the stack would be written anew.
  expect(confirmEntry({ chips: 15_000 }, start)).toEqual({ status: 'playing' })
  expect(confirmEntry({ chips: 0 }, start)).toEqual({ status: 'playing', chips: 10_000 })
  expect(confirmEntry({ chips: 15_000 }, start, true)).toEqual({ status: 'playing', chips: 10_000 })
})
