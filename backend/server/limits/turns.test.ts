import { expect, it, vi } from 'vitest'
import { createTurns } from './turns.ts'

it('lets a hall come at once, and a script ever more slowly, but keeps nobody long', () => {
  vi.useFakeTimers()
  const waitOf = createTurns(0.05)
  const come = (line: string, count: number) => Array.from({ length: count }, () => waitOf(line)).at(-1)
  expect(come('hall', 400)).toBeLessThan(5000)
  expect(come('script', 5000)).toBe(5000)
  vi.advanceTimersByTime(5000)
  expect(come('script', 2)).toBeGreaterThan(400)
  expect(come('hall', 1)).toBeLessThan(30)
  vi.useRealTimers()
})

it('keeps nobody waiting because the clock of the server was set back', () => {
  const waitOf = createTurns(0.05)
  waitOf('hall')
  const anHourAgo = Date.now() - 3_600_000
  vi.spyOn(Date, 'now').mockReturnValue(anHourAgo)
  expect(waitOf('hall')).toBeLessThan(30)
  vi.restoreAllMocks()
})
