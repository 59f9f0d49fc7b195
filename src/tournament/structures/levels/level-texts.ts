/*
 * Puts blind structures into Russian phrases, from one row up to a whole list. The summaries take
 * their numbers from `totalLevels`, so the minutes include breaks while the count of levels leaves
 * them out.
 */
import { counted } from '@/ui/text/format.ts'
import { minutesText, type StructureLevel, totalLevels } from './levels.ts'

export const BREAKS = ['перерыв', 'перерыва', 'перерывов'] as const

export const countedLevels = (count: number) => counted(count, ['уровень', 'уровня', 'уровней'])

/** «33 уровня · 5 перерывов · ~565 мин» */
export function describeSize(rows: readonly StructureLevel[]): string {
  const { levels, breaks, minutes } = totalLevels(rows)
  const parts = [countedLevels(levels)]
  // Left out at zero, while the brief form below prints «0 пер.» as well.
  if (breaks) parts.push(counted(breaks, BREAKS))
  return [...parts, `~${minutes} мин`].join(' · ')
}

/** «33 ур. · 5 пер. · ~565 мин», where there is little room. */
export function describeSizeBriefly(rows: readonly StructureLevel[]): string {
  const { levels, breaks, minutes } = totalLevels(rows)
  return `${levels} ур. · ${breaks} пер. · ~${minutes} мин`
}

/** «33 уровня, ~565 мин» */
export function describeLength(rows: readonly StructureLevel[]): string {
  const { levels, minutes } = totalLevels(rows)
  return `${countedLevels(levels)}, ~${minutes} мин`
}

export function describeLevel({
  level,
  small_blind,
  big_blind,
  ante,
  duration,
  is_break,
}: StructureLevel): string {
  // Keeps a tenth of a minute, so 630 seconds read «10,5»; the totals above come in whole minutes.
  const minutes = minutesText(duration)
  return is_break
    ? `Ур.${level}: Перерыв ${minutes} мин`
    : `Ур.${level}: ${small_blind}/${big_blind} (${ante}) — ${minutes} мин`
}

const PREVIEWED_ROWS = 3

/** The first rows of a structure in words, and how many more there are. */
export function previewLevels(levels: readonly StructureLevel[]): string[] {
  const lines = levels.slice(0, PREVIEWED_ROWS).map(describeLevel)
  // Zero or less for up to three rows, which then stand without a closing line; five rows give
  // three lines and a rest of 2.
  const rest = levels.length - PREVIEWED_ROWS
  return rest > 0 ? [...lines, `...ещё ${countedLevels(rest)}`] : lines
}
