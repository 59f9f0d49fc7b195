/*
 * Checks which requests a player is offered, how waiting ones are named and which answers are
 * still told. The cases override a few fields of one base tournament and one base entry, so a row
 * shows just what matters to it. The offer is compared as a string, so the order of the buttons is
 * checked along with their state.
 */
import { expect, it } from 'vitest'
import { describePending, listAnswers, listRequests } from './requests.ts'

/**
 * At level 5 both windows are open. The cases move to level 4, where only the re-entry is on
 * offer, to 7, where only the add-ons are, and to 9, where neither is.
 */
const tournament = {
  status: 'running',
  current_level: 5,
  reentry_end_level: 6,
  reentry_fee: 1000,
  reentry_chips: 10_000,
  additional_start_level: 5,
  additional_level: 7,
  additional_fee: 500,
  additional_chips: 15_000,
  additional_x2_enabled: true,
}
/**
 * Seated and playing, with nothing bought, asked for or answered.
 */
const entry = {
  status: 'playing',
  seat_number: 5 as number | null,
  reentries: 0,
  additional_sets: 0,
  pending_reentry: false,
  pending_reentry_at: null as string | null,
  pending_addon: false,
  pending_addon_at: null,
  reentry_granted: null,
  addon_granted: null,
}
/**
 * As pending_reentry_at it has two uses: with pending_reentry it goes with a re-entry, but with
 * pending_addon alone it marks the add-on as a double one.
 */
const asked = '2030-01-01T18:00:00Z'

/** What can be pressed, and in brackets what waits. */
const offer = (settings: object, own: object, areOthersSeated = false) =>
  listRequests({ ...tournament, ...settings }, { ...entry, ...own }, areOthersSeated)
    .map(({ request, isEnabled, isPending }) =>
      isPending ? `[${request}]` : isEnabled ? request : `(${request})`,
    )
    .join(' ')

// A closed window takes away new offers but not a request that already waits, so level 9 still
// shows [reentry]. Round brackets stand for buttons that are there but disabled.
it.each([
  ['both windows', {}, {}, 'reentry addon reentryAndAddon doubleAddon'],
  ['re-entry window', { current_level: 4 }, {}, 'reentry'],
  ['add-on window', { current_level: 7 }, {}, 'addon doubleAddon'],
  ['a pause', { status: 'paused' }, {}, 'reentry addon reentryAndAddon doubleAddon'],
  ['entries only', { status: 'registration' }, {}, ''],
  ['no price for the add-on', { additional_fee: 0 }, {}, 'reentry'],
  ['an add-on taken', {}, { additional_sets: 1 }, 'reentry'],
  ['a seat to wait for after a re-entry', {}, { reentries: 1, seat_number: null }, 'addon doubleAddon'],
  ['no seats at all', {}, { seat_number: null }, 'reentry addon reentryAndAddon doubleAddon'],
  ['gone out', {}, { status: 'eliminated' }, 'reentry reentryAndAddon'],
  [
    'a re-entry asked for',
    {},
    { pending_reentry: true, pending_reentry_at: asked },
    '[reentry] addon (reentryAndAddon) (doubleAddon)',
  ],
  [
    'a double add-on asked for: a re-entry would make a single one of it',
    {},
    { pending_addon: true, pending_reentry_at: asked },
    '(reentry) [addon] (reentryAndAddon) [doubleAddon]',
  ],
  ['asked for when the window was open', { current_level: 9 }, { pending_reentry: true }, '[reentry]'],
])('offers with %s', (_, settings, own, expected) => {
  expect(offer(settings, own)).toBe(expected)
})

// Here the others are seated. A playing entry without a seat may still buy add-ons, while a
// registered one is offered nothing, even at seat 5.
it.each([
  ['in play', 'playing', null, 'addon doubleAddon'],
  ['not confirmed yet', 'registered', null, ''],
  ['not confirmed at his seat', 'registered', 5, ''],
])('sells a latecomer no second entry before he sits: %s', (_, status, seat_number, expected) => {
  expect(offer({}, { status, seat_number }, true)).toBe(expected)
})

it('names what waits', () => {
  const pending = (own: object) => describePending({ ...entry, ...own })
  expect(pending({ pending_reentry: true, pending_addon: true })).toMatch(/^Re-entry \+ Доп/)
  expect(pending({ pending_addon: true, pending_reentry_at: asked })).toMatch(/^x2/)
  expect(pending({ pending_addon: true })).toMatch(/^Доп/)
  expect(pending({})).toBe('')
})

it('tells of an answer for as long as it means something', () => {
  // Once he is out again the granted re-entry is spent and no longer told, while the refused
  // add-on still is. A finished tournament tells neither.
  const answered = { ...entry, reentry_granted: true, addon_granted: false }
  const labels = (status: string, own: object) =>
    listAnswers({ status }, { ...answered, ...own }).map(({ label, isGranted }) => `${label} ${isGranted}`)
  expect(labels('running', {})).toEqual(['Re-entry true', 'Доп. набор false'])
  expect(labels('running', { status: 'eliminated' })).toEqual(['Доп. набор false'])
  expect(labels('finished', {})).toEqual([])
})
