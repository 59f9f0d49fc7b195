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
