/*
 * Checks which addresses count as full screens, each in both site modes.
 */
import { expect, test } from 'vitest'
import { isFullScreen } from './full-screen.ts'

// Near misses matter here: `/club/7` matches a prefix that `/clubs` must not, and a tournament
// counts only with its table.
test.each([
  ['/club-admin', true, true],
  ['/club/7', true, true],
  ['/clubs', false, false],
  ['/telegram-club', true, true],
  ['/tournament/1/table/2', true, true],
  ['/tournament/1', false, false],
  ['/tournaments', false, false],
  ['/', true, false],
  ['/features/timer', true, false],
  ['/auth', false, false],
])('%s brings its own layout: platform %s, portal %s', (path, onPlatform, onPortal) => {
  expect([isFullScreen(path, 'platform'), isFullScreen(path, 'aggregator')]).toEqual([onPlatform, onPortal])
})
