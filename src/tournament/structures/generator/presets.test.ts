/*
 * Pins the ready structures to known figures, so that a changed row or a changed rule for ante and
 * small blind shows up here. Totals are checked per preset, then single rows around the start of
 * the ante.
 */
import { expect, it } from 'vitest'
import { type StructureLevel, totalLevels } from '../levels/levels.ts'
import { BLIND_PRESETS, QUICK_BLIND_STRUCTURES } from './presets.ts'

/**
 * `number` counts from 1, as levels do. Past the end it yields four undefined values, so the
 * comparison fails instead of throwing.
 */
const row = (levels: readonly StructureLevel[], number: number) => {
  const { small_blind, big_blind, ante, duration } = levels[number - 1] ?? {}
  return [small_blind, big_blind, ante, duration]
}

it.each([
  ['express', 31, 4, 385, 600_000],
  ['classic', 33, 5, 560, 1_000_000],
  ['deep', 34, 6, 622, 1_000_000],
] as const)('%s has its levels, breaks and length', (key, levels, breaks, minutes, highestBigBlind) => {
  // Breaks are counted apart but take a number too: express has 31 + 4 = 35 rows, numbered 1 to
  // 35.
  const preset = BLIND_PRESETS[key].levels
  expect(totalLevels(preset)).toEqual({ levels, breaks, minutes, highestBigBlind })
  expect(preset.map(({ level }) => level)).toEqual(preset.map((_, index) => index + 1))
})

it('starts the ante where the preset says', () => {
  const { classic, deep } = BLIND_PRESETS
  expect(row(classic.levels, 1)).toEqual([100, 100, 0, 1200])
  expect(row(classic.levels, 2)).toEqual([100, 200, 200, 1200])
  // Row 5 of classic is the break after four levels: 15 minutes are 900 seconds, with all blinds
  // zero.
  expect(row(classic.levels, 5)).toEqual([0, 0, 0, 900])
  expect(row(deep.levels, 2)).toEqual([100, 200, 0, 1200])
  expect(row(deep.levels, 3)).toEqual([100, 200, 200, 1200])
})

it('has three quick structures', () => {
  expect(QUICK_BLIND_STRUCTURES.map(({ name, levels }) => [name, totalLevels(levels).minutes])).toEqual([
    ['Турбо', 95],
    ['Стандарт', 170],
    ['Deep Stack', 270],
  ])
})
