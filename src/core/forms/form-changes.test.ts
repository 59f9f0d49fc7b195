/*
 * Pins down which fields count as changed, and how typed values are merged with a row that was
 * stored meanwhile: what was typed wins, and a real clash is reported by its field's name.
 */
import { expect, test } from 'vitest'
import { changedFields, mergeStored } from './form-changes.ts'

// A new array with equal contents is no change, but null turned into an empty string is.
test('only fields that were really changed are saved', () => {
  const before = { name: 'Вечерний', fee: 500, days: [1, 2], note: null as string | null }
  expect(changedFields(before, { ...before, days: [1, 2] })).toEqual({})
  expect(changedFields(before, { ...before, fee: 600, note: '' })).toEqual({ fee: 600, note: '' })
})

test.each([
  ['untouched here: follows', { name: 'А', fee: 1 }, { name: 'А', fee: 2 }, { fee: 2 }, []],
  ['changed here only: stays', { name: 'Б', fee: 1 }, { name: 'А', fee: 2 }, { name: 'Б', fee: 2 }, []],
  ['changed by both: disputed', { name: 'Б', fee: 1 }, { name: 'В', fee: 1 }, { name: 'Б' }, ['name']],
  ['changed alike: agreed', { name: 'Б', fee: 1 }, { name: 'Б', fee: 1 }, { name: 'Б' }, []],
])('%s', (_, typed, now, expected, disputed) => {
  const was = { name: 'А', fee: 1 }
  const merged = mergeStored(was, typed, was, now)
  expect(merged.values).toMatchObject(expected)
  expect(merged.disputed).toEqual(disputed)
})

// The stored name differs from the earlier base and from what was sent, yet only by the space; it
// becomes the new base.
test('whoever types on while his own save comes back without its last space is disputed by nobody', () => {
  const saved = { name: 'Анна ' }
  const merged = mergeStored(saved, { name: 'Анна Б' }, { name: 'А' }, { name: 'Анна' })
  expect(merged).toEqual({ values: { name: 'Анна Б' }, base: { name: 'Анна' }, disputed: [] })
})

// Lists of equal length merge by position: 9 and 5 both survive. Otherwise the typed list stays
// whole and `rows` is disputed.
test.each([
  ['another row', [1, 5, 3], [9, 2, 3], [9, 5, 3], []],
  ['the same row', [1, 5, 3], [1, 6, 3], [1, 5, 3], ['rows']],
  ['a row fewer', [1, 5, 3], [1, 2], [1, 5, 3], ['rows']],
])('of two who edit one list, the other has changed %s', (_, typed, now, expected, disputed) => {
  const was = { rows: [1, 2, 3] }
  expect(mergeStored(was, { rows: typed }, was, { rows: now })).toMatchObject({
    values: { rows: expected },
    disputed,
  })
})
