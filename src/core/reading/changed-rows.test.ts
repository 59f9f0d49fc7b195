/*
 * Checks that a reading clears only what it had taken once it reports success, and that merging
 * puts reread rows where they belong.
 */
import { expect, test } from 'vitest'
import { ChangedRows, mergeRows } from './changed-rows.ts'

test('what changes while a list is being read is read next time', () => {
  const changed = new ChangedRows()
  expect(changed.take().ids).toBeNull()
  changed.take().done()

  changed.add(['a', 'b'])
  const reading = changed.take()
  expect(reading.ids).toEqual(['a', 'b'])
  // Named again under a later change number than the reading took, so its done() removes a and
  // leaves b.
  changed.add(['b'])
  reading.done()
  expect(changed.take().ids).toEqual(['b'])

  changed.add(null)
  // Never reports done, as a failed reading would, so the next take asks for the whole again.
  const failed = changed.take()
  expect(failed.ids).toBeNull()
  const whole = changed.take()
  expect(whole.ids).toBeNull()
  whole.done()
  changed.add(['c'])
  expect(changed.take().ids).toEqual(['c'])
})

test('rows that were read again take their places, gone ones leave, new ones come last', () => {
  const row = (id: string, chips = 1) => ({ id, chips })
  const list = [row('a'), row('b'), row('c')]
  const merged = mergeRows(list, ['a', 'b', 'd'], [row('d'), row('b', 5)])
  expect(merged).toEqual([row('b', 5), row('c'), row('d')])
  expect(merged[1]).toBe(list[2])
  const byChips = (one: { chips: number }, other: { chips: number }) => one.chips - other.chips
  // Sorted by chips 0, 1, 1, 7; b and c tie and keep their order.
  expect(mergeRows(list, ['a', 'd'], [row('a', 7), row('d', 0)], byChips).map(({ id }) => id)).toEqual([
    'd',
    'b',
    'c',
    'a',
  ])
})
