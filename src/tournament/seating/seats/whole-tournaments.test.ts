/*
 * Plays random tournaments through the real seating, buying and elimination functions and throws
 * as soon as a rule breaks. Each run keeps one list of entries, which every operation replaces,
 * and its own tally of the chips bought to compare with that list. Players enter and are seated
 * first, then up to 25 random operations follow, and eliminations finish the run with one winner.
 */
import { it } from 'vitest'
import { CLUB_PANEL, CLUB_SEATING_TAB, PLATFORM_BOARD } from '../boards.ts'
import { eliminate, withEntryChanges } from '../ending/places.ts'
import { changeEntry, isInPlay, RESTORED } from '../entries/entries.ts'
import { applyBalanceMoves, assessTableBreaks, breakTable, computeBalanceMoves } from './balancing.ts'
import { drawUpTo, type Random } from './chance.ts'
import { makeEntry, seededRandom, type TestEntry } from './fixtures.ts'
import {
  formFinalTable,
  getUnseatedPlayers,
  type SeatChange,
  seatAllPlayers,
  seatUnseatedPlayers,
  withSeatChanges,
} from './seating.ts'
import { buildSeatingTables, getOccupiedTables } from './seats.ts'

const STACKS = { start: 10_000, reentry_chips: 7001, additional_chips: 15_003 }

function insist(rule: string, holds: boolean) {
  if (!holds) throw new Error(`broken: ${rule}`)
}

/** Plays one tournament with every operation in any order, and checks the rules after each. */
function playTournament(random: Random) {
  // The cast hides the undefined that an empty list would give, so callers must pass a list with
  // something in it.
  const draw = <T>(list: T[]) => list[drawUpTo(list.length, random)] as T
  const playersPerTable = draw([6, 7, 8, 9, 10])
  const board = draw([PLATFORM_BOARD, CLUB_PANEL, CLUB_SEATING_TAB])
  let minutes = 0
  let bought = 0
  let entries: TestEntry[] = []

  // Built anew at each call, because a picture kept from before an operation would show old seats.
  const tables = () => buildSeatingTables(entries, { playersPerTable, view: board.view })
  const playing = () => entries.filter(isInPlay)
  const seat = (changes: SeatChange[] | null) => {
    entries = withSeatChanges(entries, changes ?? [])
  }
  const enter = () => {
    bought += STACKS.start
    // Entries are never removed from the list, so its length is an unused id.
    entries = [...entries, makeEntry(`${entries.length}`, { chips: STACKS.start })]
  }
  const seatLatecomers = () =>
    seat(seatUnseatedPlayers(tables(), entries, playersPerTable, board.lateSeating, random))

  const checkPlaces = () => {
    // With ten entries and six in play, the places must be 7 to 10. A missing place becomes 0,
    // sorts first and fails the check.
    const places = entries.flatMap((entry) => (isInPlay(entry) ? [] : (entry.final_position ?? 0)))
    places.sort((a, b) => a - b)
    insist(
      'places run without gaps',
      places.every((place, index) => place === playing().length + index + 1),
    )
  }

  const operations = {
    enter,
    eliminate() {
      // Each elimination comes a minute after the last, so no two share a time.
      const time = new Date(60_000 * minutes++).toISOString()
      entries = eliminate(entries, draw(playing()).id, time)
      checkPlaces()
    },
    buy() {
      const entry = draw(entries)
      // Somebody who is out can only buy a re-entry; the add-on is drawn just for those in play.
      const operation = isInPlay(entry) ? draw(['addReentry', 'addDoubleAddon'] as const) : 'addReentry'
      bought += operation === 'addReentry' ? STACKS.reentry_chips : 2 * STACKS.additional_chips
      entries = withEntryChanges(entries, new Map([[entry.id, changeEntry(entry, STACKS, operation)]]))
    },
    restore() {
      const entry = draw(entries)
      if (isInPlay(entry)) return
      entries = withEntryChanges(entries, new Map([[entry.id, RESTORED]]))
    },
    reseat: () => seat(seatAllPlayers(entries, playersPerTable, random)),
    seatLatecomers() {
      // Calls the function declared above, not this method: a method's name is not in scope within
      // its own body.
      seatLatecomers()
      insist('everybody has a seat', !getUnseatedPlayers(tables(), entries).length)
    },
    balance() {
      seat(applyBalanceMoves(computeBalanceMoves(tables(), board.extraPlayers), tables()))
      const sizes = getOccupiedTables(tables()).map((table) => table.active_players)
      insist(
        'tables differ by one at most',
        sizes.every((size) => Math.max(...sizes) - size <= 1),
      )
    },
    breakTable() {
      // Object keys are strings, hence the Number below; when no table can be dissolved, the step
      // changes nothing.
      const [table] = Object.entries(assessTableBreaks(tables())).find(([, info]) => info.canDissolve) ?? []
      const before = getOccupiedTables(tables()).length
      if (!table) return
      seat(breakTable(tables(), Number(table), random))
      insist('no table is added', getOccupiedTables(tables()).length <= before)
    },
    finalTable: () => seat(formFinalTable(entries, playersPerTable, random)),
  }

  const checkRules = () => {
    // Players without a seat are left out, or two of them would look like a shared seat.
    const seats = playing().flatMap((entry) => entry.seat_number ?? [])
    insist('nobody shares a seat', new Set(seats).size === seats.length)
    // Sums those who are out as well, so chips may move between entries but not appear or vanish.
    const chips = entries.reduce((sum, entry) => sum + (entry.chips ?? 0), 0)
    insist('chips come from entries only', chips === bought)
  }

  for (let players = 2 + drawUpTo(30, random); players > 0; players--) enter()
  operations.reseat()
  // Stops at one player, so that an elimination always has somebody to draw and never takes the
  // last one.
  for (let step = 0; step < 25 && playing().length > 1; step++) {
    operations[draw(Object.keys(operations) as (keyof typeof operations)[])]()
    checkRules()
  }
  while (playing().length > 1) operations.eliminate()
  const [winner] = playing()
  insist('the winner has all the chips', winner?.chips === bought && winner.final_position === 1)
}

it('keeps chips, seats and places right through two thousand tournaments', () => {
  for (let seed = 1; seed <= 2000; seed++) {
    try {
      playTournament(seededRandom(seed))
    } catch (error) {
      // The seed in the message replays the failing tournament, as the draws here all come from
      // the one random source.
      throw new Error(`tournament ${seed}, ${(error as Error).message}`, { cause: error })
    }
  }
})
