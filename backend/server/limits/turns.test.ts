/*
 * Runs the queue on fake timers, advanced asynchronously because each turn starts from the promise
 * of the one before.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createTurns } from './turns.ts'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/** Lets so many come at once, and counts those who were let in and refused. */
function openLine(isGone?: () => boolean) {
  const takeTurn = createTurns(0.05, 60_000)
  const count = { in: 0, refused: 0 }
  const come = (people: number, line = 'hall') => {
    for (let nth = 0; nth < people; nth++)
      takeTurn(line, isGone).then((isIn) => {
        count[isIn ? 'in' : 'refused']++
      })
  }
  return { come, count }
}

it('lets a thousand in who come at once, and five thousand within two hours', async () => {
  const { come, count } = openLine()
  // The gaps grow by 0.05 ms each, so the thousandth comes after about 0.05 * 1000 * 1000 / 2 =
  // 25,000 ms, within the 30 seconds.
  come(1000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(count).toEqual({ in: 1000, refused: 0 })
  for (let minute = 0; minute < 80; minute++) {
    come(50)
    await vi.advanceTimersByTimeAsync(60_000)
  }
  expect(count).toEqual({ in: 5000, refused: 0 })
})

it('refuses only whoever would wait too long, and is slower for a script than for anybody on another line', async () => {
  const { come, count } = openLine()
  // With n waiting the forecast is n * n / 2 * 0.05 ms, which passes 60,000 at n = 1550: all after
  // that are refused at once. About 1095 are in after 30 seconds.
  come(20_000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(count.in).toBeLessThan(1200)
  await vi.advanceTimersByTimeAsync(35_000)
  expect(count.in + count.refused).toBe(20_000)
  const before = count.in
  come(1, 'home')
  await vi.advanceTimersByTimeAsync(1)
  expect(count.in).toBe(before + 1)
})

it('passes over those who have gone', async () => {
  let hasGone = true
  const { come, count } = openLine(() => hasGone)
  // Those who have gone set no timer and leave count and next as they were, so whoever follows
  // enters without delay.
  come(1000)
  await vi.advanceTimersByTimeAsync(10)
  hasGone = false
  come(1)
  await vi.advanceTimersByTimeAsync(10)
  expect(count.in).toBe(1)
})
