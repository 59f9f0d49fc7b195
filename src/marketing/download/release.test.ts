/*
 * Checks which release descriptions are accepted and which file names the installers get for a
 * version.
 */
import { expect, test } from 'vitest'
import { DESKTOP_DOWNLOADS, readRelease } from './release.ts'

test.each([
  [{ version: '2.3.1', date: '2025-03-01T10:00:00Z' }, '2.3.1', 2025],
  [{ version: '2.4.0-beta.1' }, '2.4.0-beta.1', undefined],
  [{ version: '2.3.1', date: 'soon' }, '2.3.1', undefined],
  [{ version: '' }, undefined, undefined],
  [{ version: '../../other/1.0' }, undefined, undefined],
  [{ error: 'not found' }, undefined, undefined],
  [null, undefined, undefined],
])('%j is a release only if its version can stand in a file’s name', (description, version, year) => {
  // Optional chaining turns a refused description and a missing date into undefined alike. The
  // valid date lies well inside its year, so the time zone can't change the result.
  const release = readRelease(description)
  expect(release?.version).toBe(version)
  expect(release?.date?.getFullYear()).toBe(year)
})

test('each system has its installer', () => {
  // The order of the systems is checked as well.
  expect(DESKTOP_DOWNLOADS.map(({ fileName }) => fileName('2.3.1'))).toEqual([
    'Tavrello-Vovivudu-2.3.1-setup.exe',
    'Tavrello-Vovivudu-2.3.1.dmg',
    'Tavrello-Vovivudu-2.3.1.AppImage',
  ])
})
