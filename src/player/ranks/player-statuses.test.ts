/*
 * Pins down how figures and a rank given by hand decide which rank is held, which comes next and
 * which are open.
 */
import { expect, test } from 'vitest'
import { getStatusProgress, getUnlockedStatuses, resolvePlayerStatus } from './player-statuses.ts'

// The share is the mean over the requirements of the next rank, each capped at 1: for Elite,
// 12/15, 1 and 1 make 93.3. In the texts games and wins are capped, the rating is not.
test.each([
  [[0, 0, 100], 'Newbie', 'Fish', 0, ['0/1 игр']],
  [[1, 1, 100], 'Grinder', 'Calling Station', 33.3, ['1/3 игр']],
  [[4, 0, 1300], 'Calling Station', 'Grinder', 0, ['0/1 побед']],
  [[12, 9, 2000], 'Crusher', 'Elite', 93.3, ['12/15 игр', '8/8 побед', '2000/1600 RPS']],
  [[20, 10, 1800], 'Legend', undefined, 100, ['Максимальный ранг достигнут!']],
] as const)(
  'games, wins and rating %j earn %s',
  ([gamesPlayed, wins, rating], earned, next, share, details) => {
    const progress = getStatusProgress({ gamesPlayed, wins, rating })
    expect([progress.current.name, progress.next?.name, progress.details]).toEqual([earned, next, details])
    expect(progress.progress).toBeCloseTo(share, 1)
  },
)

test('a rank given by hand counts, unless nobody knows it', () => {
  const stats = { gamesPlayed: 0, wins: 0, rating: 100 }
  expect(resolvePlayerStatus(stats, 'don')).toMatchObject({ rank: { name: 'Elite' }, isManual: true })
  expect(resolvePlayerStatus(stats, 'king')).toMatchObject({ rank: { name: 'Newbie' }, isManual: false })
})

// The rank by hand sets `count` by its place in the list: `associato` is fourth, so 4, though
// three games alone open only two.
test.each([
  ['associato', [3, 0], 4, 4],
  ['picciotto', [8, 3], 6, 1],
  [null, [8, 3], 6, 6],
] as const)(
  'with the rank %s given by hand, %j games and wins open %i ranks',
  (rank, [gamesPlayed, wins], open, count) => {
    const unlocked = getUnlockedStatuses({ gamesPlayed, wins, rating: 1200 }, rank)
    expect([unlocked.open.length, unlocked.count]).toEqual([open, count])
  },
)
