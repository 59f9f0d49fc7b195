/*
 * Makes up how a tournament has gone: who bought what, who is out, who holds how many chips and
 * where they sit. `enter` turns a list of people into entries, `playUntil` relies on that same
 * order to decide places, and `seat` hands out the seats. Each returns new entries and leaves its
 * input alone. Chance comes in as a parameter, so the same sequence of numbers gives the same
 * tournament. `lastLevel` and `clockAt` work out the matching state of the blinds and the clock.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { allowsReentry } from '../../src/tournament/record/formats.ts'
import { drawUpTo, type Random } from '../../src/tournament/seating/seats/chance.ts'
import { seatAllPlayers } from '../../src/tournament/seating/seats/seating.ts'
import type { StructureLevel } from '../../src/tournament/structures/levels/levels.ts'
import { minutesAfter } from './calendar.ts'
import { type Person, playerId } from './people.ts'

/** A tournament's settings. What its format doesn't use may be missing. */
export type Tournament = TablesInsert<'tournaments'> & { id: string; starting_chips: number }

type EntryRow = TablesInsert<'tournament_registrations'>

/**
 * Columns that an insert may leave out are required here, so that sums and places need no checks
 * for missing values.
 */
export type Entry = EntryRow & {
  status: NonNullable<EntryRow['status']>
  chips: number
  reentries: number
  additional_sets: number
  final_position: number | null
  eliminated_at: string | null
}

/**
 * The SQL of the balancing picture in pictures.ts writes this 9, and 27 for three full tables, out
 * by hand.
 */
export const PLAYERS_PER_TABLE = 9

/** A lot in which a weight of 3 stands for three tickets. */
export const drawWeighted = <T>(list: T[], weightOf: (item: T) => number, random: Random): T[] =>
  list
    .map((item) => ({ item, ticket: random() ** (1 / weightOf(item)) }))
    .sort((a, b) => b.ticket - a.ticket)
    .map(({ item }) => item)

/** What each has bought; who went out early saw no add-on. */
export function enter(tournament: Tournament, order: Person[], random: Random): Entry[] {
  const sellsEntries = allowsReentry(tournament.tournament_format)
  return order.map((person, index) => {
    // `random` isn't called where re-entry is not allowed, so the format also shifts all later
    // draws of the same generator.
    const reentries = sellsEntries && random() < 0.25 ? 1 + drawUpTo(1.3, random) : 0
    // The list runs from the best place to the worst: of 20 people, indexes 0 to 14 may buy an
    // add-on and 15 to 19 may not.
    const staysLong = index < order.length * 0.75
    const additional_sets = tournament.additional_chips && staysLong && random() < 0.6 ? 1 : 0
    return {
      tournament_id: tournament.id,
      player_id: playerId(person.name),
      status: 'playing',
      chips: 0,
      reentries,
      additional_sets,
      final_position: null,
      eliminated_at: null,
    }
  })
}

/**
 * Counts those who are out as well, since their chips now lie in other stacks. With 20,000 to
 * start and 15,000 for a re-entry, somebody who came back once adds 35,000.
 */
export const chipsInPlay = (tournament: Tournament, entries: Entry[]) =>
  entries.reduce(
    (sum, entry) =>
      sum +
      tournament.starting_chips +
      entry.reentries * (tournament.reentry_chips ?? 0) +
      entry.additional_sets * (tournament.additional_chips ?? 0),
    0,
  )

const CHIP = 100

/** Stacks of very different size that together are all chips there are. */
function dealStacks(total: number, players: number, random: Random): number[] {
  // Weights from 0.25 to just under 3.25. Multiplying two random numbers makes small ones more
  // frequent, so a few big stacks face many short ones.
  const shares = Array.from({ length: players }, () => 0.25 + random() * random() * 3)
  const whole = shares.reduce((sum, share) => sum + share, 0)
  const stacks = shares.map((share) => Math.floor((total * share) / whole / CHIP) * CHIP)
  // Rounding down can only lose chips, and the first stack takes what is lost: 10,000 in three
  // equal shares gives 3,300 each, and the first ends with 3,400. With no players the chips would
  // vanish, so there has to be at least one.
  const rest = total - stacks.reduce((sum, stack) => sum + stack, 0)
  return stacks.map((stack, index) => (index === 0 ? stack + rest : stack))
}

/** Those behind the first `playersLeft` are out, the last of the list first. */
export function playUntil(
  { started, now, playersLeft }: { started: Date; now: Date; playersLeft: number },
  tournament: Tournament,
  entries: Entry[],
  random: Random,
): Entry[] {
  const stacks = dealStacks(chipsInPlay(tournament, entries), playersLeft, random)
  const minutes = (now.getTime() - started.getTime()) / 60_000
  const out = entries.length - playersLeft
  return entries.map((entry, index) => {
    const stack = stacks[index]
    // Compared with `undefined` because a stack rounded down to 0 still belongs to somebody who
    // plays.
    if (stack !== undefined) return { ...entry, chips: stack }
    // The best of those out leaves right at `now`, the others earlier. With 28 left of 34, index
    // 28 gets a share of 1 and index 33 about 0.4 of the time played. `out` can't be 0 here, as
    // this is reached only by indexes behind `playersLeft`.
    const share = 1 - 0.7 * ((index - playersLeft) / out) ** 0.8
    return {
      ...entry,
      status: 'eliminated',
      final_position: index + 1,
      eliminated_at: minutesAfter(started, minutes * share).toISOString(),
    }
  })
}

export function seat(entries: Entry[], random: Random): Entry[] {
  const standing = entries.map((entry) => ({
    ...entry,
    id: entry.player_id,
    seat_number: null,
    player: null,
  }))
  const changes = seatAllPlayers(standing, PLAYERS_PER_TABLE, random)
  const seats = new Map(changes.map((change) => [change.player_id, change.seat_number]))
  // Spreads the original entries, not `standing`, so that its helper fields `id` and `player`
  // don't end up in the rows.
  return entries.map((entry) => ({ ...entry, seat_number: seats.get(entry.player_id) ?? null }))
}

/** Heads-up begins when all chips are worth this many big blinds, and doesn't last. */
const FINAL_DEPTH = 40

/**
 * With 600,000 chips, the first level with a big blind of 15,000 or more. The cast holds only for
 * a structure that has levels.
 */
export const lastLevel = (levels: readonly StructureLevel[], chips: number) =>
  levels.find((level) => !level.is_break && level.big_blind * FINAL_DEPTH >= chips) ??
  (levels.at(-1) as StructureLevel)

/** The clock's columns with so many seconds of a level gone, and how long it has run in all. */
export function clockAt(levels: readonly StructureLevel[], level: StructureLevel, secondsGone: number) {
  // Levels count from 1 and must stand in the list in that order. At level 3, with levels of 1,200
  // seconds and 300 gone, 2,400 lie before it: 45 minutes played and 900 seconds remaining.
  const before = levels.slice(0, level.level - 1).reduce((sum, row) => sum + row.duration, 0)
  return {
    minutesPlayed: (before + secondsGone) / 60,
    clock: {
      current_level: level.level,
      current_small_blind: level.small_blind,
      current_big_blind: level.big_blind,
      timer_duration: level.duration,
      timer_remaining: level.duration - secondsGone,
    },
  }
}
