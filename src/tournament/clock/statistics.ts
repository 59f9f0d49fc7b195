import { sum } from '@/core/sum.ts'
import { findField } from '../record/attendance.ts'
import { addonCount, type EntryCounters, type FeeColumns, reentryCount } from '../record/fields.ts'
import { entryRevenue, type PoolRounding, rpsPool } from '../record/money.ts'

interface Entry extends EntryCounters {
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
  poolRounding: PoolRounding
}

export const OVERVIEW_COUNTING: CountingRules = {
  inPlay: ['playing'],
  missingStack: 'one',
  poolRounding: 'total down',
}

export const FULLSCREEN_COUNTING: CountingRules = {
  inPlay: ['registered', 'playing'],
  missingStack: 'one',
  poolRounding: 'each part',
}

export const EXTERNAL_TIMER_COUNTING: CountingRules = {
  inPlay: ['registered', 'playing'],
  missingStack: 'one for each entry',
  poolRounding: 'each part',
}

export function countTournament(tournament: Tournament, entries: readonly Entry[], rules: CountingRules) {
  const field = findField(tournament.status ?? '', entries)
  const inPlay = field.filter(({ status }) => rules.inPlay.includes(status))
  const count = (wanted: string) => entries.filter(({ status }) => status === wanted).length

  const startingChips = tournament.starting_chips ?? 0
  const paidEntries = (entry: Entry) =>
    rules.missingStack === 'one' ? 1 : 1 + reentryCount(entry) + addonCount(entry)
  const totalChips = sum(inPlay.map((entry) => entry.chips || startingChips * paidEntries(entry)))

  const revenue = entryRevenue(tournament, entries)
  return {
    entries: entries.length,
    activePlayers: inPlay.length,
    waiting: count('registered'),
    eliminated: count('eliminated'),
    totalReentries: sum(entries.map(reentryCount)),
    totalAdditionalSets: sum(entries.map(addonCount)),
    totalChips,
    averageStack: inPlay.length ? Math.round(totalChips / inPlay.length) : 0,
    rpsPool: rpsPool(tournament, entries, rules.poolRounding),
    /** The parts of the pool, each cut down by itself: together they may fall short of it. */
    poolParts: {
      entries: Math.floor(revenue.entries / 10),
      reentries: Math.floor(revenue.reentries / 10),
      addons: Math.floor(revenue.addons / 10),
    },
  }
}
