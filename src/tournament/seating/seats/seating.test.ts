/*
 * Checks the seating rules, which turn entries and tables into lists of seat changes without
 * storing anything. Most cases build entries with `seatAtTables`, view them as tables through
 * `tablesOf`, ask for a plan and apply it with `withSeatChanges`. They then compare mostly how
 * many sit at each table, because the seats themselves may be drawn by lot. A simulation near the
 * end chains breaking and balancing over whole tournaments, to show that the two plans agree with
 * each other.
 */
import { describe, expect, it } from 'vitest'
import { CLUB_PANEL, CLUB_SEATING_TAB, PLATFORM_BOARD, type SeatingBoard } from '../boards.ts'
import {
  analyzeBalance,
  applyBalanceMoves,
  assessTableBreaks,
  breakTable,
  computeBalanceMoves,
  upsetsBalance,
} from './balancing.ts'
import { drawUpTo, type Random } from './chance.ts'
import { makeEntry, seatAtTables, seededRandom, type TestEntry } from './fixtures.ts'
import {
  findMoveObstacle,
  formFinalTable,
  getUnseatedPlayers,
  isFinalTableReady,
  type SeatChange,
  seatAllPlayers,
  seatUnseatedPlayers,
  splitTableSizes,
  withDisplaced,
  withSeatChanges,
} from './seating.ts'
import { buildSeatingTables } from './seats.ts'

/**
 * Shared by the cases, and each draw advances its state: a case run alone draws other numbers than
 * in the full run. Expectations must therefore hold for any draw.
 */
const random = seededRandom(1)

/**
 * `playersPerTable` has to be the size the entries were seated with, since it is part of the seat
 * number: at nine per table, 21 is table 3 seat 3.
 */
const tablesOf = (entries: TestEntry[], board: SeatingBoard = PLATFORM_BOARD, playersPerTable = 9) =>
  buildSeatingTables(entries, { playersPerTable, view: board.view })

/**
 * A table that everybody left can still appear here, as 0.
 */
const sizesOf = (entries: TestEntry[]) => tablesOf(entries).map((table) => table.active_players)

/**
 * In play but without a seat, by the defaults of `makeEntry`, which is what `getUnseatedPlayers`
 * looks for.
 */
const latecomers = (count: number) =>
  Array.from({ length: count }, (_, index) => makeEntry(`late ${index + 1}`))

describe('a full seating', () => {
  // 19 players need ceil(19 / 9) = 3 tables; six each leaves one over, who goes to the first
  // table. Ten become 5 and 5, not 9 and 1.
  it.each([
    [20, [7, 7, 6]],
    [19, [7, 6, 6]],
    [18, [9, 9]],
    [10, [5, 5]],
    [9, [9]],
    [61, [9, 9, 9, 9, 9, 8, 8]],
    [0, []],
  ])('splits %i players into %j', (players, sizes) => {
    expect(splitTableSizes(players, 9)).toEqual(sizes)
  })

  it('seats those in play and lets everybody else stand up', () => {
    // Twenty are in play. The last two hold seats at table 3 without playing; if they were
    // counted, 22 players would give 8, 7, 7.
    const entries = [
      ...seatAtTables([9, 9, 2]),
      makeEntry('out', { status: 'eliminated', seat_number: 20 }),
      makeEntry('not here yet', { status: 'registered', seat_number: 21 }),
    ]
    const seated = withSeatChanges(entries, seatAllPlayers(entries, 9, random))
    expect(sizesOf(seated)).toEqual([7, 7, 6])
    expect(seated.slice(-2).map((entry) => entry.seat_number)).toEqual([null, null])
  })
})

describe('late seating', () => {
  // The order matters with 8 and 9 seated and three to come. Filling first uses the free seat at
  // table 1 and opens a table for the other two: 9, 9, 2. Opening first makes the new table the
  // emptiest for all three: 8, 9, 3. An opened table takes the number of an empty one before a new
  // number.
  it.each([
    ['fills the old tables before it opens one', PLATFORM_BOARD, [8, 9], 3, [9, 9, 2]],
    ['opens as many tables as needed', PLATFORM_BOARD, [9], 12, [9, 9, 3]],
    ['opens the table first and fills it', CLUB_PANEL, [8, 9], 3, [8, 9, 3]],
    ['opens the table first and fills it', CLUB_SEATING_TAB, [9, 9], 1, [9, 9, 1]],
    ['prefers the lower of two equal tables', CLUB_SEATING_TAB, [5, 5], 1, [6, 5]],
    ['starts from nothing', CLUB_PANEL, [], 10, [5, 5]],
    ['leaves a broken table empty', PLATFORM_BOARD, [8, 0, 7], 2, [9, 0, 8]],
    ['opens a broken table again', CLUB_SEATING_TAB, [9, 0, 9], 1, [9, 1, 9]],
  ])('%s', (_, board, sizes, count, expected) => {
    const entries = [...seatAtTables(sizes), ...latecomers(count)]
    const tables = tablesOf(entries, board)
    const changes = seatUnseatedPlayers(tables, entries, 9, board.lateSeating, random)
    const seated = withSeatChanges(entries, changes)
    // One change for each latecomer, so nobody who already sat was moved.
    expect(changes).toHaveLength(count)
    expect(sizesOf(seated)).toEqual(expected)
    expect(getUnseatedPlayers(tablesOf(seated), seated)).toEqual([])
  })

  it('gives a player whose seat is somebody else’s a seat of his own', () => {
    // Both `1.2` and `third` claim seat 2. The board shows only one of them there, so the other
    // counts as unseated although his entry has a seat number.
    const entries = [...seatAtTables([2]), makeEntry('third', { seat_number: 2 })]
    const changes = seatUnseatedPlayers(tablesOf(entries), entries, 9, CLUB_PANEL.lateSeating, random)
    expect(changes).toEqual([{ player_id: 'third', seat_number: 3 }])
  })
})

describe('balancing', () => {
  const describeMoves = (sizes: number[], { extraPlayers }: SeatingBoard) =>
    computeBalanceMoves(tablesOf(seatAtTables(sizes)), extraPlayers).map(
      ({ from, to, players }) => `${from}→${to}: ${players.map((player) => player.player_name).join(', ')}`,
    )

  // 22 players at three tables should be 8, 7, 7. So table 1 gives one and table 2 gives two, from
  // their highest seats, and table 3 takes all three.
  it.each([
    [
      [9, 9, 4],
      ['1→3: 1.9', '2→3: 2.8, 2.9'],
    ],
    [
      [9, 3, 3],
      ['1→2: 1.6, 1.7', '1→3: 1.8, 1.9'],
    ],
    [[8, 7, 7], []],
    [[7, 0, 0], []],
    [[], []],
  ])('moves players of %j', (sizes, moves) => {
    for (const board of [CLUB_PANEL, PLATFORM_BOARD]) expect(describeMoves(sizes, board)).toEqual(moves)
  })

  // For 6, 8, 8, 8 the targets are 8, 8, 7, 7. Handed out by table number, they make table 1 want
  // two players; handed out to the fullest first, table 1 comes last and wants only one.
  it.each([
    [[7, 7, 8], ['3→1: 3.8'], []],
    [[6, 8, 8, 8], ['3→1: 3.8', '4→1: 4.8'], ['4→1: 4.8']],
  ])(
    'leaves the fewest of %j at a club’s last table, and moves the fewest elsewhere',
    (sizes, inClub, onPlatform) => {
      expect(describeMoves(sizes, CLUB_SEATING_TAB)).toEqual(inClub)
      expect(describeMoves(sizes, PLATFORM_BOARD)).toEqual(onPlatform)
    },
  )

  it('moves only those who are still at the table the recommendation saw them at', () => {
    const entries = seatAtTables([9, 9, 4])
    const moves = computeBalanceMoves(tablesOf(entries), 'first')
    // The plan still names `2.9`, who is gone by now. He is skipped before a seat is taken for
    // him, and the others get seats 5 and 6 of table 3, numbers 23 and 24.
    const now = entries.filter((entry) => entry.id !== '2.9')
    expect(applyBalanceMoves(moves, tablesOf(now))).toEqual([
      { player_id: '1.9', seat_number: 23 },
      { player_id: '2.8', seat_number: 24 },
    ])
  })

  it('names the tables that need players and those that can give some', () => {
    const numbers = (sizes: number[]) => {
      const { difference, needPlayers, canGive } = analyzeBalance(tablesOf(seatAtTables(sizes)))
      return [
        difference,
        needPlayers.map((table) => table.table_number),
        canGive.map((table) => table.table_number),
      ]
    }
    expect(numbers([9, 9, 4])).toEqual([5, [3], [1, 2]])
    // The empty table doesn't count, so the difference is 1 and not 9, and a difference of one
    // names no tables.
    expect(numbers([9, 8, 0])).toEqual([1, [], []])
    expect(numbers([])).toEqual([0, [], []])
  })

  // 8 and 6 were uneven before, so leaving upsets nothing. From 2 and 1 the second table empties,
  // and a single occupied table is even.
  it.each([
    [[8, 8], 1, false],
    [[8, 7], 1, false],
    [[8, 7], 2, true],
    [[8, 6], 2, false],
    [[2, 1], 2, false],
  ])('of tables with %j players, one who leaves table %s upsets the balance: %s', (sizes, table, isUpset) => {
    const entries = seatAtTables(sizes)
    const leaving = entries.find(({ seat_number }) => Math.ceil(Number(seat_number) / 9) === table)
    expect(upsetsBalance(entries, String(leaving?.id), 9)).toBe(isUpset)
  })
})

describe('breaking a table', () => {
  // 14 players at 3, 3, 8 fit two tables, so one is surplus. Tables 1 and 2 tie with three to
  // move, and the higher number is recommended.
  it.each([
    [[3, 3, 8], [1, 2, 3], 2],
    [[7, 7, 3], [1, 2, 3], 3],
    [[9, 1], [], undefined],
    [[9, 9], [], undefined],
    [[5], [], undefined],
  ])('of %j, tables %j can be broken and %s should be', (sizes, breakable, recommended) => {
    const breaks = Object.entries(assessTableBreaks(tablesOf(seatAtTables(sizes))))
    expect(breaks.filter(([, info]) => info.canDissolve).map(([table]) => Number(table))).toEqual(breakable)
    expect(breaks.filter(([, info]) => info.shouldHighlight).map(([table]) => Number(table))).toEqual(
      recommended ? [recommended] : [],
    )
  })

  it('finds each player a seat elsewhere, or moves nobody', () => {
    const entries = seatAtTables([5, 7, 7])
    // The other two tables hold 14 on 18 seats: four free for five players, so the whole plan is
    // refused rather than carried out in part.
    expect(assessTableBreaks(tablesOf(entries))[1]).toMatchObject({ playersToMove: 5, availableSeats: 4 })
    expect(breakTable(tablesOf(entries), 1, random)).toBeNull()

    const fewer = seatAtTables([4, 7, 7])
    const changes = breakTable(tablesOf(fewer), 1, random)
    expect(sizesOf(withSeatChanges(fewer, changes ?? []))).toEqual([0, 9, 9])

    const uneven = seatAtTables([4, 9, 6, 3])
    const spread = breakTable(tablesOf(uneven), 1, random)
    // Table 4 takes three and reaches 6, level with table 3; the fourth player goes to the lower
    // number.
    expect(sizesOf(withSeatChanges(uneven, spread ?? []))).toEqual([0, 9, 7, 6])

    const besideEmptyTable = seatAtTables([3, 0, 3])
    const joined = breakTable(tablesOf(besideEmptyTable), 1, random)
    expect(sizesOf(withSeatChanges(besideEmptyTable, joined ?? []))).toEqual([0, 0, 6])
  })
})

/** Of nine tables, with one player going out after the other; a director evens them out only now and then. */
function playDown(random: Random) {
  let entries = seatAtTables([9, 9, 9, 9, 9, 9, 9, 9, 9])
  while (entries.length > 9) {
    const gone = drawUpTo(entries.length, random)
    entries = entries.filter((_, index) => index !== gone)
    // Collects the moves of both the break and the balancing that follow one elimination.
    const moved: string[] = []
    const seat = (changes: SeatChange[] | null) => {
      moved.push(...(changes ?? []).map((change) => change.player_id))
      entries = withSeatChanges(entries, changes ?? [])
    }
    const breaks = Object.entries(assessTableBreaks(tablesOf(entries)))
    const surplus = breaks.find(([, info]) => info.shouldHighlight)
    if (surplus) seat(breakTable(tablesOf(entries), Number(surplus[0]), random))
    if (random() < 0.3) {
      const extraPlayers = random() < 0.5 ? 'first' : 'fullest'
      seat(applyBalanceMoves(computeBalanceMoves(tablesOf(entries), extraPlayers), tablesOf(entries)))
      expect(analyzeBalance(tablesOf(entries)).difference).toBeLessThan(2)
    }
    // A set drops repeats, so the sizes differ once a player from the broken table is moved again
    // by balancing.
    expect(new Set(moved).size).toBe(moved.length)
  }
  return sizesOf(entries).filter(Boolean)
}

it('brings nine tables down to one: nobody moves twice in a step, and balanced tables are even', () => {
  for (let seed = 1; seed <= 50; seed++) expect(playDown(seededRandom(seed))).toEqual([9])
})

describe('the final table', () => {
  // A lone table is redrawn only on a board that allows it, hence the split result for nine who
  // sit together. The limit is the table size, and one remaining player never qualifies.
  it.each([
    ['nine at two tables', [5, 4], 9, true, true],
    ['nine who sit together', [9], 9, true, false],
    ['eight at tables of eight', [4, 4], 8, true, true],
    ['too many', [5, 5], 9, false, false],
    ['a winner', [0, 1], 9, false, false],
  ])('%s', (_, sizes, playersPerTable, onPlatform, inClub) => {
    const entries = seatAtTables(sizes, playersPerTable)
    const isReady = (board: SeatingBoard) =>
      isFinalTableReady(entries.length, tablesOf(entries, board, playersPerTable), playersPerTable, board)
    expect([isReady(PLATFORM_BOARD), isReady(CLUB_PANEL)]).toEqual([onPlatform, inClub])
  })

  it('fills the first seats of table 1', () => {
    const entries = seatAtTables([0, 3, 2])
    const seats = withSeatChanges(entries, formFinalTable(entries, 9, random) ?? []).map(
      (entry) => entry.seat_number,
    )
    // Who gets which seat is drawn, so the numbers are sorted first. The default sort compares
    // them as text, which is fine for single digits.
    expect(seats.sort()).toEqual([1, 2, 3, 4, 5])
    expect(formFinalTable(seatAtTables([5, 5]), 9, random)).toBeNull()
  })
})

it('names also who has to stand up for others, so that he can sit down again', () => {
  // Only `expected` is in the way on seat 4; `elsewhere` keeps seat 5, which nobody wants.
  const entries = [
    makeEntry('comes', { seat_number: null }),
    makeEntry('expected', { status: 'registered', seat_number: 4 }),
    makeEntry('elsewhere', { status: 'registered', seat_number: 5 }),
  ]
  const change = { player_id: 'comes', seat_number: 4 }
  expect(withDisplaced(entries, [change])).toEqual([change, { player_id: 'expected', seat_number: null }])
})

it('says why a player can’t move', () => {
  const tables = tablesOf(seatAtTables([2, 1]))
  const from = { table: 1, seat: 2 }
  const obstacle = (to: { table: number; seat: number }, playerId = '1.2') =>
    findMoveObstacle(tables, { playerId, from, to })
  expect(obstacle({ table: 2, seat: 2 })).toBeUndefined()
  expect(obstacle({ table: 2, seat: 1 })).toBe('Целевое место занято')
  expect(obstacle({ table: 3, seat: 1 })).toBe('Целевой стол не найден')
  // Seat 2 of table 1 belongs to `1.2`, so a move that claims `1.1` starts there is refused even
  // though the target is free.
  expect(obstacle({ table: 2, seat: 2 }, '1.1')).toBe('Игрок не найден на исходном месте')
})
