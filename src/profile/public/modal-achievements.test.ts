/*
 * Runs table cases through buildModalAchievements and compares one achievement's unlocked flag,
 * progress and target, mostly around the win rate.
 */
import { expect, test } from 'vitest'
import { buildModalAchievements } from './modal-achievements.ts'

const player = { wins: 0, games: 0, rating: 100, topThree: 0, bestGain: 0 }

/**
 * A case names only the measures that matter to it. An unknown id gives undefined, so a misspelt
 * one fails the comparison.
 */
const find = (measures: Partial<typeof player>, id: string) => {
  const found = buildModalAchievements({ ...player, ...measures }).find((one) => one.id === id)
  return found && [found.unlocked, found.progress, found.maxProgress]
}

// 399 of 1000 is 39.9 per cent: the progress rounds to 40, yet the achievement stays locked.
test.each([
  ['a share of victories counts from three games on', { wins: 1, games: 2 }, 'accurate', [false, 40, 40]],
  ['and then it is enough', { wins: 2, games: 5 }, 'accurate', [true, 40, 40]],
  ['it is not rounded up to the target', { wins: 399, games: 1000 }, 'accurate', [false, 40, 40]],
  ['a target may be reached more than once', { wins: 12, games: 20 }, 'champion', [true, 10, 10]],
  ['nobody has won without a game', {}, 'hot_streak', [false, 0, 60]],
])('%s', (_, measures, id, achievement) => {
  expect(find(measures, id)).toEqual(achievement)
})
