import { rublesToRps } from '../results/points.ts'
import {
  addonCount,
  addonFee,
  type EntryCounters,
  entryFee,
  type FeeColumns,
  reentryCount,
  reentryFee,
} from '../structures/tournament-fields.ts'

interface Entry extends EntryCounters {
  status: string
  chips?: number | null
}

interface Tournament extends FeeColumns {
  starting_chips?: number | null
}

/** Where the screens count differently. */
interface CountingRules {
  /** Statuses of the players who are in play, with their chips. */
  inPlay: readonly string[]
  /** What a player without a stored stack holds: the starting stack, or one for every entry he paid. */
  missingStack: 'one' | 'one for each entry'
  /** Whose re-entries and add-ons are shown; the prize pool always counts everybody's. */
  showsExtrasOf: 'everybody' | 'players in play'
  /** The overviews cut the pool down once, the displays round each of its parts. */
  poolRounding: 'total down' | 'each part'
}

export const OVERVIEW_COUNTING: CountingRules = {
  inPlay: ['playing'],
  missingStack: 'one',
  showsExtrasOf: 'everybody',
  poolRounding: 'total down',
}

export const FULLSCREEN_COUNTING: CountingRules = {
  inPlay: ['registered', 'playing'],
  missingStack: 'one',
  showsExtrasOf: 'everybody',
  poolRounding: 'each part',
}

export const EXTERNAL_TIMER_COUNTING: CountingRules = {
  inPlay: ['registered', 'playing'],
  missingStack: 'one for each entry',
  showsExtrasOf: 'players in play',
  poolRounding: 'each part',
}

const sumOf = <Row>(rows: readonly Row[], value: (row: Row) => number) =>
  rows.reduce((sum, row) => sum + value(row), 0)

export function countTournament(tournament: Tournament, entries: readonly Entry[], rules: CountingRules) {
  const inPlay = entries.filter(({ status }) => rules.inPlay.includes(status))
  const count = (wanted: string) => entries.filter(({ status }) => status === wanted).length

  const startingChips = tournament.starting_chips ?? 0
  const paidEntries = (entry: Entry) =>
    rules.missingStack === 'one' ? 1 : 1 + reentryCount(entry) + addonCount(entry)
  const totalChips = sumOf(inPlay, (entry) => entry.chips || startingChips * paidEntries(entry))

  const paid = {
    entries: entries.length * entryFee(tournament),
    reentries: sumOf(entries, reentryCount) * reentryFee(tournament),
    addons: sumOf(entries, addonCount) * addonFee(tournament),
  }
  const rpsPool =
    rules.poolRounding === 'each part'
      ? rublesToRps(paid.entries) + rublesToRps(paid.reentries) + rublesToRps(paid.addons)
      : Math.floor((paid.entries + paid.reentries + paid.addons) / 10)

  const shown = rules.showsExtrasOf === 'everybody' ? entries : inPlay
  return {
    entries: entries.length,
    activePlayers: inPlay.length,
    waiting: count('registered'),
    eliminated: count('eliminated'),
    totalReentries: sumOf(shown, reentryCount),
    totalAdditionalSets: sumOf(shown, addonCount),
    totalChips,
    averageStack: inPlay.length ? Math.round(totalChips / inPlay.length) : 0,
    rpsPool,
    /** The parts of the pool, each cut down by itself: together they may fall short of it. */
    poolParts: {
      entries: Math.floor(paid.entries / 10),
      reentries: Math.floor(paid.reentries / 10),
      addons: Math.floor(paid.addons / 10),
    },
  }
}
