/*
 * Tests how tournaments are chosen by period, ordered and added up. Small builders make
 * tournaments with harmless defaults, so that a test states just what matters to it. Dates are
 * built in local time around one fixed moment, because periods are whole local days.
 */
import { expect, it } from 'vitest'
import { type FieldCounts, NO_ENTRIES } from '@/tournament/record/money.ts'
import { financeSpan, type PaidTournament, selectTournaments, summarizeFinance } from './summary.ts'

const now = new Date(2025, 0, 15, 15)
/**
 * Days below 1 run back into December: 0 is the 31st, and -15 is the 16th.
 */
const at = (day: number, hours = 19) => new Date(2025, 0, day, hours).toISOString()

/**
 * Shared by all tests here, so ids differ but depend on what ran before; compare them with a made
 * object, not with a fixed number.
 */
let made = 0
const tournament = (start: string | null, changes: Partial<PaidTournament> = {}): PaidTournament => ({
  id: String(++made),
  name: `Турнир ${made}`,
  status: 'finished',
  tournament_format: null,
  start_time: start,
  created_at: at(1),
  counts: NO_ENTRIES,
  ...changes,
})
/**
 * Each entry brings 1000 roubles and 100 for the pool unless `more` says otherwise.
 */
const sold = (entries: number, more: Partial<FieldCounts> = {}) => ({
  counts: { ...NO_ENTRIES, entries, entry_money: 1000 * entries, rps_pool: 100 * entries, ...more },
})

it.each([
  ['today', [15]],
  ['yesterday', [14]],
  ['7d', [15, 8]],
  ['30d', [15, -15]],
] as const)('counts whole days for %s', (period, [first, last = first]) => {
  // Odd days start at 23:00 and even ones at midnight, which tests the edges: the 15th at 23:00 is
  // later than `now` but belongs to today, the 16th at 0:00 is already outside, and the 8th at
  // 0:00 is the first moment of `7d`.
  const days = Array.from({ length: 40 }, (_, index) => tournament(at(17 - index, index % 2 ? 0 : 23)))
  const found = selectTournaments(days, financeSpan(period, now)).map(
    ({ start_time }) => new Date(start_time ?? ''),
  )
  expect([found[0], found.at(-1)].map((date) => date?.toDateString())).toEqual(
    [first, last].map((day) => new Date(2025, 0, day).toDateString()),
  )
})

it('puts tournaments without a start last, dated by when they were made', () => {
  const [undated, early, late] = [
    tournament(null, { created_at: at(15) }),
    tournament(at(2)),
    tournament(at(15)),
  ]
  expect(selectTournaments([undated, early, late], null)).toEqual([late, early, undated])
  // The undated one is found by its creation date, yet still sorted behind the one with a start.
  expect(selectTournaments([undated, early, late], financeSpan('today', now))).toEqual([late, undated])
})

it('adds up money and points as the screen, the dialog and the files tell them', () => {
  const summary = summarizeFinance([
    tournament(at(2), sold(10, { reentries: 4, reentry_money: 2000, additional_sets: 1, addon_money: 45 })),
    // Re-entries that cost nothing are counted.
    tournament(at(1), sold(1, { entry_money: 300, reentries: 3 })),
    // What never took place brings nothing, and lowers no average. Neither does what nobody has entered yet.
    tournament(at(1), { status: 'cancelled', ...sold(5) }),
    tournament(at(1), { status: 'scheduled' }),
  ])
  // 11 players, 7 re-entries and 1 add-on make 19 entries. The average of 6173 is 12 345 / 2,
  // rounded up from 6172.5: the cancelled and the empty tournament aren't divided by. The re-entry
  // rate is 7 / 11, or 64 %, and upsell is 2045 / 12 345, or 17 %.
  expect(summary).toMatchObject({
    totalRevenue: 12_345,
    totalRPS: 1100,
    totalBuyIns: 10_300,
    totalReentries: 2000,
    totalAddons: 45,
    totalEntries: 19,
    avgRevenue: 6173,
    avgPerPlayer: 1122,
    reentryRate: 64,
    addonRate: 9,
    upsellPercent: 17,
  })
})

it('divides nothing by nobody', () => {
  // No tournaments, and one without players: in both the divisors are 0, which would give `NaN`
  // without a guard.
  for (const tournaments of [[], [tournament(at(1))]])
    expect(summarizeFinance(tournaments)).toMatchObject({
      totalRPS: 0,
      avgRevenue: 0,
      avgPerPlayer: 0,
      reentryRate: 0,
      upsellPercent: 0,
    })
})

it('draws the latest ten tournaments, the oldest first, and a point for each month', () => {
  // Latest first, as the summary expects: 9 January back to 30 December, so nine fall in one month
  // and two in the other.
  const held = Array.from({ length: 11 }, (_, index) =>
    tournament(at(9 - index), { name: `Вечер у Бориса ${index}`, ...sold(1) }),
  )
  const { chartData, barChartData: bars } = summarizeFinance(held)
  // The bars are turned round, so the latest is at index 9. The eleventh tournament has no bar but
  // still counts in its month below.
  expect([bars.length, bars[9]?.id, bars[0]?.name]).toEqual([10, held[0]?.id, 'Вечер у Бори…'])
  expect(chartData).toEqual([
    { month: expect.stringMatching(/янв.* 25/), revenue: 9000, tournaments: 9, players: 9, rps: 900 },
    { month: expect.stringMatching(/дек.* 24/), revenue: 2000, tournaments: 2, players: 2, rps: 200 },
  ])
})
