/*
 * Pins down the generator's results for the tournament panel's defaults, then varies one wish or a
 * few at a time. Expected values are exact, so a change to the ladder, the level lengths or the
 * rounding shows up here.
 */
import { describe, expect, it } from 'vitest'
import { type GeneratorParameters, generateBlindStructure, roundToChipValue } from './generator.ts'
import { TOURNAMENT_GENERATOR } from './generator-panel.ts'

const generate = (wish: Partial<GeneratorParameters> = {}) => {
  const structure = generateBlindStructure({ ...TOURNAMENT_GENERATOR.parameters, ...wish })
  // A row's level is its place among all rows, breaks included, counted from 1. The row before it
  // is therefore at `level - 2`; for the first level that index is -1 and finds nothing.
  const played = structure.levels.filter((row) => !row.is_break)
  /** Which levels, counting only those that are played, come right after a break. */
  const afterBreaks = played.flatMap((row, index) =>
    structure.levels[row.level - 2]?.is_break ? index + 1 : [],
  )
  return { ...structure, played, afterBreaks }
}

// 150 lies halfway between 100 and 200 and takes the smaller. Amounts beyond the ladder stop at
// its top.
it.each([
  [150, 100],
  [3333, 3000],
  [9_000_000, 5_000_000],
  [-5, 0],
])('rounds %d to %d in chips', (amount, expected) => {
  expect(roundToChipValue(amount)).toBe(expected)
})

describe('a structure', () => {
  it('fits twenty players with 10 000 chips into four hours', () => {
    const { name, description, levels, played, afterBreaks } = generate()
    expect(name).toBe('Классика 4ч · 10k стек')
    // The 23 levels are the minimum of 15 main ones plus 8 spare.
    expect(description).toBe('23 ур. + 3 перерыва · ~4.0ч · чипы: 200k · M: 11→3→1 · шаг ×1.28')
    expect(played.map((row) => row.big_blind)).toEqual([
      200, 300, 400, 500, 600, 800, 1000, 1200, 1500, 2000, 2500, 3000, 4000, 5000, 6000, 8000, 12000, 20000,
      30000, 40000, 60000, 80000, 120000,
    ])
    expect(played[1]).toMatchObject({ small_blind: 100, ante: 300 })
    // Play of 20,520 seconds has to fit into 14,400 less 2700 of breaks, a factor of 0.57: 1200
    // becomes 684, rounded to 690.
    expect(new Set(played.map((row) => row.duration))).toEqual(new Set([690, 510, 420]))
    expect(afterBreaks).toEqual([6, 12, 20])
    expect(levels.map((row) => row.level)).toEqual(levels.map((_, index) => index + 1))
  })

  it('has breaks where re-entries and add-ons end, and says so', () => {
    const { description, afterBreaks } = generate({
      reentry_chips: 10000,
      reentry_end_level: 6,
      addon_chips: 15000,
      addon_end_level: 8,
      double_addon: true,
    })
    // Later breaks depend on playing time, so only the first two are compared.
    expect(afterBreaks.slice(0, 2)).toEqual([6, 8])
    // 20 entries, 7 re-entries and 9 double add-ons.
    expect(description).toContain('чипы: 540k')
    expect(description).toMatch(/ · ре-энтри до ур\.6 · аддон до ур\.8 \(x2\)$/)
  })

  it('starts the ante once stacks are no longer deep', () => {
    const { played } = generate({ starting_chips: 60000 })
    // 60,000 chips are 200 big blinds at 300, but 150 at 400, which is the limit.
    expect(played.find((row) => row.ante > 0)?.big_blind).toBe(400)
  })

  it('still rises when nobody is expected', () => {
    const { description, played } = generate({ players_estimate: 0 })
    expect(description).toContain('чипы: 0k · M: 0→0→0')
    // Without chips the wished blind drops to 0 after the first level, so each next one is the
    // ladder's next amount.
    expect(played.slice(0, 4).map((row) => row.big_blind)).toEqual([200, 300, 400, 500])
  })
})
