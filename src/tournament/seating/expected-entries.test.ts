/*
 * Checks that an expected change of entries keeps the older counter column in step with the newer
 * one.
 */
import { expect, it } from 'vitest'
import { reentryCount } from '../record/fields.ts'
import { asSeen } from './decisions.ts'
import { expectEntries } from './expected-entries.ts'
import type { Entry } from './queries.ts'

it('counts no re-entry that was taken back a moment ago', () => {
  const entry = {
    id: '1',
    status: 'playing',
    chips: 20_000,
    reentries: 1,
    rebuys: 1,
    additional_sets: 0,
  } as Entry
  // Only `reentries` is sent, yet `rebuys` must drop to 0 too, or the old 1 could still count.
  // Chips: 20 000 − 10 000 = 10 000.
  const change = { id: '1', seen: asSeen(entry), changes: { reentries: 0 }, gained: -10_000 }
  const [expected] = expectEntries({
    tournament_id: '1',
    action: 'change_entries',
    payload: { p_changes: [change] },
  })
  const shown = expected?.apply([entry] as never) as Entry[]
  expect(shown.map((one) => [reentryCount(one), one.chips])).toEqual([[0, 10_000]])
})
