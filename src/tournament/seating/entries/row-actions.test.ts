/*
 * Checks which button signs the club's panel gives a playing entry as the level, the format and
 * the entry's own counters change. Settings go through `salesOf` into the panel's `rowActions`,
 * and `findOffer` then picks what each place shows.
 */
import { expect, it } from 'vitest'
import { CLUB_PANEL_SETTINGS } from '../board/club-panel.ts'
import { makeEntry } from '../seats/fixtures.ts'
import { findOffer, salesOf, say } from './row-actions.ts'

const tournament = {
  tournament_format: 'reentry-additional',
  current_level: 4,
  reentry_end_level: 6,
  additional_start_level: 4,
  additional_level: 8,
  additional_x2_enabled: true,
}

// An empty string is a place that stays but offers nothing; a missing one is a place that is not
// there at all, as with x2 when double sets are off. At level 7 re-entries (until 6) are over
// while add-ons (4 to 8) still sell.
it.each([
  ['everything is sold', {}, {}, ['RE', '', 'A', 'x2', 'RE+A']],
  ['the add-on is not sold yet', { current_level: 3 }, {}, ['RE', '', '', '', '']],
  ['re-entries are over', { current_level: 7 }, {}, ['', '', 'A', 'x2', '']],
  ['he has two sets and a re-entry', {}, { reentries: 1, additional_sets: 2 }, ['RE', '−', 'A x2', '', '']],
  [
    'he has an add-on, and nothing is sold',
    { current_level: 9 },
    { additional_sets: 1 },
    ['', '', 'A', '', ''],
  ],
  ['double sets are never sold', { additional_x2_enabled: false }, {}, ['RE', '', 'A', 'RE+A']],
  ['it is a freezeout', { tournament_format: 'freezeout' }, {}, []],
])('each button has its place in every row: %s', (_, settings, counters, expected) => {
  const entry = makeEntry('anna', counters)
  const { playing } = CLUB_PANEL_SETTINGS.panel.rowActions(salesOf({ ...tournament, ...settings }, 'club'))
  const signs = playing.map((place) => {
    const offer = findOffer(entry, place)
    return offer ? (say(offer.sign, entry) ?? offer.label) : ''
  })
  // «Переместить» and «Удалить» have no sign, so their labels stand in.
  expect(signs).toEqual([...expected, 'Переместить', 'Исключить', 'Удалить'])
})
