/*
 * Plays changing entries through `findNews` and compares what is told at each step. `follow` hands
 * the `next` of one step to the following one as `known`, as if every notice were answered at
 * once. A row therefore proves both that something is told and that it isn't repeated.
 */
import { expect, it } from 'vitest'
import { findNews, type Known } from './news.ts'

/**
 * Without further arguments he has no table, is away from it and was never called back.
 */
const entry = (
  status: string,
  table_id: string | null = null,
  is_there = false,
  called_back_at: string | null = null,
) => ({
  status: status as 'playing',
  table_id,
  is_there,
  called_back_at,
  hasTicket: false,
})

/** What somebody is told as his entry changes, when he answers each notice, and has one table open or none. */
function follow(entries: ReturnType<typeof entry>[], shownTable?: string) {
  // Undefined at first, as on a device that knows nothing of the tournament. That is why a lone
  // `OUT` is silent, while after `playing` it gives 'out'.
  let known: Known | undefined
  return entries.map((one) => {
    const { news, next } = findNews(one, known, shownTable)
    known = next
    return news
  })
}

const ENTERED = entry('registered')
const OUT = entry('eliminated')
const REWARDED = { ...OUT, hasTicket: true }

// In the first row table b meets a known table a, so it is 'moved' and not 'begun'. In the row
// with the used ticket, `hasTicket` stays known through the `OUT` between, so the second
// `REWARDED` is silent.
it.each([
  [
    'waits elsewhere',
    [ENTERED, entry('playing', 'a'), entry('playing', 'b'), OUT, OUT],
    [null, 'begun', 'moved', 'out', null],
  ],
  ['opens the page when it has begun', [entry('playing', 'a'), OUT], ['begun', 'out']],
  ['opens it when all is over', [OUT], [null]],
  [
    'gets a ticket when the others have played on, and uses it',
    [entry('playing', 'a'), OUT, REWARDED, OUT, REWARDED],
    ['begun', 'out', 'ticket', null, null],
  ],
  [
    'hears of his ticket before his place',
    [{ ...entry('playing', 'a'), hasTicket: true }, REWARDED],
    ['begun', 'ticket'],
  ],
  ['opens it when a ticket waits for him', [REWARDED, REWARDED], ['ticket', null]],
  [
    'plays on another device',
    [ENTERED, entry('playing', 'a', true), entry('playing', 'b', true), entry('eliminated', null, true)],
    [null, null, null, null],
  ],
  [
    'leaves the table of a paused tournament',
    [entry('playing', 'a', true), ...Array(2).fill(entry('playing', 'a', false, 'later'))],
    [null, 'resumed', null],
  ],
  [
    'leaves the table, and is moved then',
    [entry('playing', 'a', true), entry('playing', 'a'), entry('playing', 'b'), OUT],
    [null, null, 'moved', 'out'],
  ],
])('tells somebody who %s what he would miss, once', (_, entries, told) => {
  expect(follow(entries)).toEqual(told)
})

// A move from a to b is silent too: the window still shows a, which is the known table.
it('says nothing at the table, which leads on by itself', () => {
  expect(follow([entry('playing', 'a'), OUT], 'a')).toEqual([null, null])
  expect(follow([entry('playing', 'a'), entry('playing', 'b')], 'a')).toEqual([null, null])
})
