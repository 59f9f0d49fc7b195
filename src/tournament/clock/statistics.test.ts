/*
 * Runs the same four entries through the three sets of counting rules, which differ in who is in
 * play and in what a missing stack is worth.
 */
import { expect, it } from 'vitest'
import {
  countTournament,
  EXTERNAL_TIMER_COUNTING,
  FULLSCREEN_COUNTING,
  OVERVIEW_COUNTING,
} from './statistics.ts'

const TOURNAMENT = { participation_fee: 1005, reentry_fee: 505, additional_fee: 0, starting_chips: 10_000 }
const ENTRIES = [
  { status: 'playing', chips: 30_000 },
  { status: 'playing', chips: 0, reentries: 1 },
  { status: 'registered', chips: null },
  { status: 'eliminated', chips: 0, reentries: 2, additional_sets: 1 },
].map((entry) => ({ ...entry, earlier_terms: null }))

it.each([
  // They paid 1005, 1510, 1005 and 2015 roubles.
  [
    'overview',
    OVERVIEW_COUNTING,
    { activePlayers: 2, totalChips: 40_000, averageStack: 20_000, totalReentries: 3, rpsPool: 552 },
  ],
  [
    'display',
    FULLSCREEN_COUNTING,
    { activePlayers: 3, totalChips: 50_000, averageStack: 16_667, totalReentries: 3, rpsPool: 552 },
  ],
  [
    'external timer',
    EXTERNAL_TIMER_COUNTING,
    { activePlayers: 3, totalChips: 60_000, averageStack: 20_000, totalReentries: 3, rpsPool: 552 },
  ],
])('the %s counts by its own rules', (_, rules, figures) => {
  // The pool is the same under all rules: a tenth of each player's payment without its fraction,
  // 100 + 151 + 100 + 201 = 552, whereas a tenth of the total would be 553.5.
  expect(countTournament(TOURNAMENT, ENTRIES, rules, 0.1)).toMatchObject({
    ...figures,
    waiting: 1,
    eliminated: 1,
  })
})
