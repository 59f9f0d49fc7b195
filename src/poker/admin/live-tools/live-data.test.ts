/*
 * Checks the calculations behind the live tools against a fixed clock and hand-made tables. seat
 * and playAt build data in the shape that readPlay returns, and the cases hand it to findWatched,
 * readEntrants and readActions. The prize cases need no tables: they give findBubble and
 * distanceToMoney plain numbers.
 */
import { expect, it } from 'vitest'
import { distanceToMoney } from './bubble/bubble.ts'
import { findBubble, findWatched, readActions, readEntrants } from './live-data.ts'
import type { PlayedTable } from './queries.ts'

const NOW = Date.parse('2026-01-01T20:00:00Z')
const ago = (seconds: number) => new Date(NOW - seconds * 1000).toISOString()

const seat = (number: number, stack: number, total: number, more = {}) => ({
  seat: number,
  playerId: `p${number}`,
  stack,
  bet: total,
  total,
  isFolded: false,
  ...more,
})

/**
 * began and ended count seconds back from NOW, so the smaller number is the later moment; null for
 * ended leaves the hand in play.
 */
function playAt(name: string, began: number, ended: number | null, seats = [seat(0, 900, 100)]): PlayedTable {
  const live_table = {
    ...{
      phase: 'turn' as const,
      board: ['Ah'],
      toAct: 2,
      dealer: 0,
      smallBlind: 1,
      bigBlind: 2,
      spectators: 0,
    },
    actions: [{ seat: 1, phase: 'turn', action: 'all-in', amount: 500 }],
  }
  const completed_at = ended === null ? null : ago(ended)
  const hand = {
    id: name,
    hand_number: 1,
    created_at: ago(began),
    completed_at,
    pot: 0,
    live_seats: seats,
    live_table,
  }
  return { id: name, name, status: 'playing', playersRemaining: 2, hand }
}

// In the first row c is newer than b but already completed, and a hand in play outranks it. In the
// other rows a ended 20 seconds ago, past the 15 for which an end is shown.
it.each([
  ['the newest hand in play', [playAt('a', 50, null), playAt('b', 20, null), playAt('c', 10, 2)], 'b'],
  ['the end of the last one, while it is shown', [playAt('a', 50, 20), playAt('b', 40, 5)], 'b'],
  ['nothing after that', [playAt('a', 50, 20)], undefined],
])('watches %s', (_, tables, watched) => {
  expect(findWatched(tables, NOW)?.name).toBe(watched)
})

it('leaves everybody the chips that lie in the pot, and marks the seats of the watched hand', () => {
  // Chips are stack plus total: p2 has 1000 + 200 = 1200 and p1 has 0 + 500 = 500. The entry's 400
  // counts only for 'away', who has no seat in the hand.
  const seats = [seat(0, 300, 0, { isFolded: true }), seat(1, 0, 500), seat(2, 1000, 200)]
  const tables = [playAt('a', 9, null, seats)]
  const entries = ['p0', 'p1', 'p2', 'away', 'gone'].map((player_id) => ({
    player_id,
    player: { name: player_id, avatar_url: null },
    chips: 400,
    table_id: 'a',
    status: player_id === 'gone' ? ('eliminated' as const) : ('playing' as const),
  }))
  const told = readEntrants(entries, tables, NOW).map((player) =>
    [player.player_id, player.chips, player.position, player.isAllIn && 'all-in', player.isActing && 'acts']
      .filter(Boolean)
      .join(' '),
  )
  expect(told).toEqual(['p2 1200 BB acts', 'p1 500 SB all-in', 'away 400', 'p0 300 D'])
  expect(readActions(tables[0], entries)).toMatchObject([{ playerName: 'p1', amount: 500 }])
})

const pool = { prize_pool: 1000, guaranteed_prize_pool: 0, tickets_for_top: 0 }
const half = (position: number) => ({ position, percentage: 50, amount: null, player_id: null })

it('knows how many places bring something before the start, too', () => {
  expect(findBubble({ ...pool, payouts: [] }, 27).bubblePosition).toBe(3)
  // The fallback share gives floor(0.15 × 27) = 4, which is above the minimum of 3.
  expect(findBubble({ ...pool, prize_pool: 0, payouts: [] }, 27).bubblePosition).toBe(4)
  expect(findBubble({ ...pool, payouts: [half(1), half(2)] }, 27).bubblePosition).toBe(2)
})

it.each([
  [20, 17, 0, undefined],
  [5, 2, 33, 'warning'],
  [4, 1, 67, 'danger'],
  [3, 0, 100, 'live'],
  [2, -1, 100, 'live'],
])('with %i left and three places paid, %i have to go', (left, toMoney, progress, tone) => {
  const distance = distanceToMoney(left, 3)
  // The table gives progress in whole per cent, so fractions are rounded away before comparing.
  expect({ ...distance, progress: Math.round(distance.progress) }).toMatchObject({ toMoney, progress, tone })
})
