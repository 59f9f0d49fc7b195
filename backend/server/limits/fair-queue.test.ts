/*
 * Runs short timed jobs through the fair queue and reads the order of service from logs that they
 * write as they begin. Jobs hold their places for some milliseconds, so later calls have to wait,
 * and the log shows whom the queue picks when a place becomes free. The last case moves a faked
 * clock instead.
 */
import { setTimeout } from 'node:timers/promises'
import { expect, it, vi } from 'vitest'
import { createFairQueue } from './fair-queue.ts'

it('keeps room for others, whatever one asks for and however it ends', async () => {
  const take = createFairQueue({ each: 2, all: 3 })
  const log: string[] = []
  const ask = (asker: string, name: string, fails = false) =>
    take({ account: asker }, async () => {
      log.push(`${name} begins`)
      await setTimeout(10)
      if (fails) throw new Error(name)
    }).catch(() => log.push(`${name} failed`))
  await Promise.all([ask('a', '1', true), ask('a', '2'), ask('a', '3'), ask('b', '4'), ask('c', '5')])
  // 1, 2 and 4 fill the three places. When 1 fails, its place goes to 5, since c has nothing
  // running and a still has 2; 3 begins after that.
  expect(log).toEqual(['1 begins', '2 begins', '4 begins', '5 begins', '1 failed', '3 begins'])

  const many = Promise.allSettled(
    Array.from({ length: 600 }, () => take({ account: 'a' }, () => setTimeout(1))),
  )
  await expect(take({ account: 'b' }, async () => 'answer')).resolves.toBe('answer')
  // Of the 600 calls 2 begin, 500 wait and the other 98 are refused.
  expect((await many).filter(({ status }) => status === 'rejected')).toHaveLength(98)
})

it('lets lines take turns, however many accounts call over one of them', async () => {
  const take = createFairQueue({ each: 2, line: 3, all: 4 })
  const log: string[] = []
  const ask = (line: string, account: string) =>
    take({ line, account }, async () => {
      log.push(line + account)
      await setTimeout(10)
    })
  const crowd = ['1', '1', '1', '2', '3', '4', '5', '6'].map((account) => ask('a', account))
  await Promise.all([...crowd, ask('b', '1'), ask('b', '2'), ask('c', '1')])
  expect(log.slice(0, 4)).toEqual(['a1', 'a1', 'a2', 'b1'])
  // The next three places go to one call from each line, though a has the most waiting.
  expect(
    log
      .slice(4, 7)
      .map(([line]) => line)
      .sort(),
  ).toEqual(['a', 'b', 'c'])
})

it('lets a press go before what many screens of its line read', async () => {
  const take = createFairQueue({ each: 2, line: 2, all: 4 })
  const log: string[] = []
  const ask = (account: string, isPress = false) => {
    const work = async () => {
      log.push(account)
      await setTimeout(10)
    }
    return take({ line: 'hall', account }, work, isPress)
  }
  const screens = ['1', '2', '3', '4', '5'].map((account) => ask(account))
  await Promise.all([...screens, ask('director'), ask('director', true), ask('director', true)])
  // A press goes first only while its account has nothing running, so 3 gets in between the two
  // presses. The director's read comes last, because being served puts the account behind 5.
  expect(log).toEqual(['1', '2', 'director', '3', 'director', '4', '5', 'director'])
})

it('serves whoever has used little lately before a crowd, and others before those who came with it', async () => {
  const take = createFairQueue({ each: 2, line: 1, all: 4, byUse: true })
  const log: string[] = []
  const press = (crowd: string, account: string, ms = 1) =>
    take(
      { line: 'hall', crowd, account },
      async () => {
        log.push(account)
        await setTimeout(ms)
      },
      true,
    )
  await press('new', 'greedy', 50)
  const pressed = ['busy', 'greedy', '1', '2', '3'].map((account) => press('new', account))
  await Promise.all([...pressed, press('old', 'director'), press('old', 'director')])
  // The two crowds alternate. Within new, greedy asked before 1, 2 and 3 but has already used some
  // 50 ms, so it comes last.
  expect(log).toEqual(['greedy', 'busy', '1', 'director', '2', 'director', '3', 'greedy'])
})

it('gives up what takes longest once others wait for its place', async () => {
  vi.useFakeTimers()
  const take = createFairQueue({ each: 2, all: 2, givesWay: true })
  const endless = () =>
    take(
      { account: 'a' },
      (stop) => new Promise((_, failed) => Object.assign(stop, { now: () => failed('stopped') })),
    )
  const long = [endless(), endless()].map((work) => work.catch(String))
  const waiting = take({ account: 'b' }, async () => 'answer')
  await vi.advanceTimersByTimeAsync(4000)
  // Only one of the two is stopped, once each has run for more than 1500 ms. The other never ends,
  // so waiting for both would hang.
  expect(await Promise.race(long)).toBe('stopped')
  expect(await waiting).toBe('answer')
  vi.useRealTimers()
})
