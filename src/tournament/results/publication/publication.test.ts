/*
 * Checks the publication rules and the recognition of export files, both as plain functions
 * without a backend. The table pairs a status and its visibility with the expected badge and
 * actions.
 */
import { expect, it } from 'vitest'
import { countExported } from './export-file.ts'
import { describePublication, getPublicationBadge } from './publication.ts'

it.each([
  // published, status, badge, what can be done
  [true, 'registration', 'Открыт', 'hide'],
  [true, 'running', 'LIVE', 'hide'],
  [true, 'paused', 'Пауза', 'hide'],
  [true, 'finished', 'Завершён', 'hide archive'],
  [false, 'completed', 'Завершён', 'publish archive'],
  [false, 'registration', 'Черновик', 'publish'],
  [false, 'running', 'Черновик', 'publish'],
  [false, 'cancelled', 'Отменён', ''],
])('published %s and %s is «%s»: %s', (is_published, status, badge, possible) => {
  const tournament = { status, is_published, is_archived: false }
  // `canChange` is left at its default of true, so hiding and archiving are open here.
  const can = Object.entries(describePublication(tournament)).filter(([, isPossible]) => isPossible)
  expect(getPublicationBadge(tournament).label).toBe(badge)
  // Cuts off "can", so `canHide` becomes "hide". The words follow the order of the properties in
  // describePublication, which the table has to keep.
  expect(can.map(([name]) => name.slice(3).toLowerCase()).join(' ')).toBe(possible)

  const put = { ...tournament, is_archived: true }
  expect(getPublicationBadge(put).label).toBe('Архив')
  expect(describePublication(put)).toMatchObject({ canHide: false, canArchive: false })
})

it('tells an export from any other text', () => {
  // A null list is skipped, not counted as zero.
  expect(countExported('{"tournaments":[{}],"players":null}')).toEqual([{ name: 'турниры', count: 1 }])
  expect(countExported('[1]')).toBeUndefined()
  // Valid JSON, but reading a key of null throws, which is caught like a parse error.
  expect(countExported('null')).toBeUndefined()
  expect(countExported('PK')).toBeUndefined()
})
