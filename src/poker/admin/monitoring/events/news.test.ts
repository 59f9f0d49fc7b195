/*
 * Runs changes through a reporter and the feed in the order they would arrive, then compares the
 * types of the resulting events. The cases turn on two rules: what happened before the reporter's
 * start is not told, and a repeated change is told once. All-ins have a test of their own, because
 * they come from repeated readings and not from changes.
 */
import { expect, it } from 'vitest'
import type { Change } from '@/core/reading/live-channel.ts'
import { addNews, createReporter, type FeedEvent } from './news.ts'

const SINCE = Date.parse('2026-12-31T20:00:00Z')
/**
 * One second before the start, as AFTER is one second past it, so each falls clearly on its side
 * of the limit.
 */
const BEFORE = '2026-12-31T19:59:59+00:00'
const AFTER = '2026-12-31T20:00:01+00:00'

const change = (table: string, eventType: Change['eventType'], row: object): Change => ({
  table,
  eventType,
  new: { ...row },
  old: {},
})
/**
 * By default a hand that has just ended with a small pot; a case overrides the fields it is about.
 */
const hand = (row: object) =>
  change('poker_hands', 'UPDATE', { id: 'a', hand_number: 7, pot: 50, completed_at: AFTER, ...row })
const tournament = (row: object) =>
  change('online_poker_tournaments', 'UPDATE', { id: 'a', name: 'Ночной', started_at: AFTER, ...row })

it.each([
  ['a hand that begins', [change('poker_hands', 'INSERT', { hand_number: 7 })], ['hand_start']],
  ['a hand that goes on', [hand({ completed_at: null })], []],
  ['a pot of 1000', [hand({ pot: 1000 })], ['hand_end']],
  ['a pot above it', [hand({ pot: 1001 })], ['hand_end', 'big_pot']],
  ['a hand that changes after its end', [hand({}), hand({}), hand({ id: 'b' })], ['hand_end', 'hand_end']],
  ['a hand that was over before', [hand({ completed_at: BEFORE })], []],
  [
    'a tournament that starts, rests and goes on',
    ['running', 'break', 'running'].map((status) => tournament({ status })),
    ['tournament_start'],
  ],
  ['another level of an old one', [tournament({ status: 'running', started_at: BEFORE })], []],
  [
    'a tournament that ends, and whose record changes afterwards',
    [1, 2].map(() => tournament({ status: 'completed', finished_at: AFTER })),
    ['tournament_end'],
  ],
])('tells of %s', (_, changes, types) => {
  const { readChange } = createReporter(SINCE)
  // The latest event stands first, so expected types read from newest to oldest: a pot of 1001
  // gives 'hand_end' above 'big_pot'.
  const events = changes.reduce<FeedEvent[]>((events, one) => addNews(events, readChange(one), SINCE), [])
  expect(events.map(({ type }) => type)).toEqual(types)
})

it('tells of each all-in once, though several readings bring it', () => {
  const { readAllIns } = createReporter(SINCE)
  const old = { id: 'old', amount: 100, created_at: BEFORE }
  const first = { id: 'first', amount: 1500, created_at: AFTER }
  const second = { id: 'second', amount: null, created_at: AFTER }
  const tell = (...all: (typeof old | typeof second)[]) => readAllIns(all).map(({ message }) => message)
  expect(tell(old)).toEqual([])
  expect(tell(old, first)).toEqual(['All-in! 1\u00A0500 фишек'])
  // `first` was told by the reading before, so `second` alone is news, and its null amount leaves
  // out the chips.
  expect(tell(first, second)).toEqual(['All-in!'])
})
