/*
 * Turns a tournament's entries into the figures that the clock screens show. Each screen passes
 * its own rules, which affect only the active players, the chips and the average; the other
 * figures come from all entries alike.
 */
import { sum } from '@/core/sum.ts'
import { findField } from '../record/attendance.ts'
import { addonCount, type FeeColumns, reentryCount, type SoldEntry } from '../record/fields.ts'
import { calculateRpsPool, poolParts } from '../record/money.ts'

interface Entry extends SoldEntry {
  status: string
  seat_number?: number | null
  final_position?: number | null
  chips?: number | null
}

interface Tournament extends FeeColumns {
  status?: string
  starting_chips?: number | null
}

/** Where the screens count differently. */
interface CountingRules {
  /** Statuses of the players who are in play, with their chips. */
  inPlay: readonly string[]
  /** What a player without a stored stack holds: the starting stack, or one for every entry he paid. */
  missingStack: 'one' | 'one for each entry'
}

export const OVERVIEW_COUNTING: CountingRules = {
  inPlay: ['playing'],
  missingStack: 'one',
}

export const FULLSCREEN_COUNTING: CountingRules = {
  inPlay: ['registered', 'playing'],
  missingStack: 'one',
}

export const EXTERNAL_TIMER_COUNTING: CountingRules = {
  inPlay: ['registered', 'playing'],
  missingStack: 'one for each entry',
}

export function countTournament(
  tournament: Tournament,
  entries: readonly Entry[],
  rules: CountingRules,
  pointsPerRouble: number,
) {
  const field = findField(tournament.status ?? '', entries)
  const inPlay = field.filter(({ status }) => rules.inPlay.includes(status))
  const count = (wanted: string) => entries.filter(({ status }) => status === wanted).length

  const startingChips = tournament.starting_chips ?? 0
  // With a starting stack of 10,000 and one re-entry, a player without stored chips counts as
  // 10,000 under 'one' and as 20,000 under 'one for each entry'.
  const paidEntries = (entry: Entry) =>
    rules.missingStack === 'one' ? 1 : 1 + reentryCount(entry) + addonCount(entry)
  // A stack of 0 counts as missing, just like null, so a player in play with 0 chips still adds
  // starting chips.
  const totalChips = sum(inPlay.map((entry) => entry.chips || startingChips * paidEntries(entry)))

  // Waiting and eliminated are counted over all entries, not over the field. With nobody in play
  // the average is 0 rather than a division by zero.
  return {
    entries: entries.length,
    activePlayers: inPlay.length,
    waiting: count('registered'),
    eliminated: count('eliminated'),
    totalReentries: sum(entries.map(reentryCount)),
    totalAdditionalSets: sum(entries.map(addonCount)),
    totalChips,
    averageStack: inPlay.length ? Math.round(totalChips / inPlay.length) : 0,
    rpsPool: calculateRpsPool(tournament, entries, pointsPerRouble),
    poolParts: poolParts(tournament, entries, pointsPerRouble),
  }
}
