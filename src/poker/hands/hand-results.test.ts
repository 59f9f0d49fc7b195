/*
 * Checks how hands become rows and how these are summed, split by money, ordered, grouped by day
 * and exported. Most tests share three small hands seen by the player 'me', so changing one of
 * them shifts the expected numbers in several tests.
 */
import { expect, it } from 'vitest'
import type { HandHistoryItem } from './hand-record.ts'
import {
  buildHandHistoryRow,
  exportHands,
  filterRows,
  groupByDay,
  partByMoney,
  sumGains,
  summarise,
  withWinner,
} from './hand-results.ts'

/** One's own part in a hand. */
function play(handNumber: number, at: Date, stackEnd: number, own: { won?: number; isFolded?: boolean }) {
  // won is the sum paid out and also makes 'me' the winner; without it 'other' gets the whole 300.
  // The gain comes from stackEnd alone, against a start of 1000.
  const { won, isFolded = false } = own
  return {
    handNumber,
    isTournament: handNumber > 100,
    completedAt: at.toISOString(),
    pot: 300,
    winners: [{ playerId: won ? 'me' : 'other', playerName: won ? 'Я' : 'Игрок', amount: won ?? 300 }],
    players: [{ playerId: 'me', playerName: 'Я', stackStart: 1000, stackEnd, isFolded }],
  } as unknown as HandHistoryItem
}

/**
 * The gains are 150, -100 and -1000. The first hand is from a tournament, as its number is above
 * 100, and ends two minutes after the second, but on the next day.
 */
const HANDS = [
  play(112, new Date(2026, 2, 2, 0, 1), 1150, { won: 300 }),
  play(21, new Date(2026, 2, 1, 23, 59), 900, { isFolded: true }),
  play(12, new Date(2026, 2, 1, 23, 50), 0, {}),
]
const rows = HANDS.map((hand) => buildHandHistoryRow(hand, 'me'))

it('counts what each hand has brought or cost, also one that was given up', () => {
  // 150 - 100 - 1000 = -950. The biggest win is the net 150, not the 300 paid out.
  expect(summarise(rows)).toMatchObject({ hands: 3, gain: -950, biggestWin: 150, biggestPot: 300 })
  expect(rows.map(({ result }) => result)).toEqual(['won', 'folded', 'lost'])
})

it('keeps the chips of tournaments apart from diamonds', () => {
  expect(partByMoney(rows).map((part) => [part.isTournament, sumGains(part.rows)])).toEqual([
    [false, -1100],
    [true, 150],
  ])
  expect(partByMoney(rows.slice(1))).toHaveLength(1)
  // Cash hands come first although they lost 100 and 1000 and the tournament hand won 150: the
  // kind of money is compared before the gain.
  const biggest = filterRows(rows, { result: 'all', order: 'biggest_win', searched: '' })
  expect(biggest.map(({ isTournament }) => isTournament)).toEqual([false, false, true])
})

it('knows who has won though nothing was paid: all others folded to the only blind', () => {
  // Each entry tells whether the player in that seat folded; seat 0 is 'me'.
  const hand = (fates: boolean[]) => {
    const players = fates.map((isFolded, seat) => ({ playerId: seat ? 'other' : 'me', isFolded }))
    return { ...play(1, new Date(), 1000, {}), winners: [], players } as unknown as HandHistoryItem
  }
  expect(buildHandHistoryRow(withWinner(hand([false, true])), 'me').result).toBe('won')
  // With two players left there is no telling who won, so the hand comes back unchanged.
  expect(withWinner(hand([false, false])).winners).toEqual([])
})

it('parts the days at midnight, the newest first whatever the order', () => {
  // The oldest first gives 12, 21, 112. Grouping puts the later day on top but keeps 12 before 21
  // within its day. The dates are made and grouped in local time, so the split doesn't hang on the
  // time zone.
  const days = groupByDay(filterRows(rows, { result: 'all', order: 'oldest', searched: '' }))
  expect(days.map(({ rows }) => [rows.map(({ handNumber }) => handNumber), sumGains(rows)])).toEqual([
    [[112], 150],
    [[12, 21], -1100],
  ])
})

it('finds hands by a part of their number, and writes them down', () => {
  // The # is taken off, and 12 is then found in 112 and 12 but not in 21.
  const found = filterRows(rows, { result: 'all', order: 'newest', searched: '#12' })
  expect(found.map(({ handNumber }) => handNumber)).toEqual([112, 12])
  expect(exportHands(HANDS.slice(0, 2))).toBe(
    'Hand #112 - Pot: 300 - Winners: Я (300)\n\nHand #21 - Pot: 300 - Winners: Игрок (300)',
  )
})
