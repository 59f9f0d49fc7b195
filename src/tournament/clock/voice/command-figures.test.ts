/*
 * Checks the rounding, the grouping and the empty case of countCommands.
 */
import { expect, it } from 'vitest'
import { countCommands } from './command-figures.ts'

it('counts commands that lack a time, and none at all', () => {
  const commands = [
    { command: 'next_blind_level', success: true, execution_time_ms: 100 },
    { command: 'break', success: false, execution_time_ms: null },
    { command: 'next_blind_level', success: true, execution_time_ms: 200 },
  ]
  // Two of three succeed, 66.7 rounded to 67. The missing time adds nothing to the sum yet counts
  // as a command: 300 / 3 = 100.
  expect(countCommands(commands)).toMatchObject({
    successPercent: 67,
    averageMs: 100,
    kinds: [
      { command: 'next blind_level', count: 2 },
      { command: 'break', count: 1 },
    ],
  })
  expect(countCommands([])).toMatchObject({ total: 0, successPercent: 0, averageMs: 0 })
})
