/*
 * Writes a release from a database with lived years, runs it in a bare copy and expects a release
 * written from there to be the same text.
 */
import { expect, it } from 'vitest'
import { openCopy } from '../../server/testing-database.ts'
import { writeRelease } from './keep-schema.ts'
import { liveYears } from './years.ts'

it('keeps a few rows of every table, just as they are', async () => {
  const [lived, kept] = await Promise.all([openCopy(), openCopy('template0')])
  await liveYears(lived)
  const release = await writeRelease(lived.run)
  await kept.script(release)
  // Compared as a boolean, so a failure doesn't print two whole scripts.
  expect((await writeRelease(kept.run)) === release).toBe(true)
  await Promise.all([lived.close(), kept.close()])
})
