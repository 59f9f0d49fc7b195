/*
 * Weighs a finished build and fails when a first visit exceeds `MOST`; without a manifest it is
 * skipped.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { MOST, weighFirstVisits } from './first-visits.ts'

test.skipIf(!existsSync('dist/.vite/manifest.json'))(
  'a first visit loads little, whatever the address',
  () => {
    const visits = weighFirstVisits()
    // An empty list would pass the next check.
    expect(visits.length).toBeGreaterThan(15)
    expect(visits.filter(([, weight]) => weight > MOST)).toEqual([])
  },
)
