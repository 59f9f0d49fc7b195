/*
 * Plays a whole knockout tournament of 20 people through the owner's client and compares the
 * database with a tally kept by hand in `paper`. Each elimination, restoration or re-entry goes to
 * the backend, and the matching helper or line updates the tally. After the finish, `readAll`
 * fetches results and ratings, and `expected` works them out from `places` and `points`. The later
 * steps correct, delete, recount and archive, and each time the two must agree again, so the order
 * of the steps matters.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { changeEntry, type EntryOperation } from '../../../src/tournament/seating/entries/entries.ts'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let owner: TestClient
let club: string
let tournament: string

beforeAll(async () => {
  kit = await startTestBackend()
  owner = await kit.signIn('owner')
  club = await kit.database.foundClub('Покерный')
})
afterAll(() => kit.close())

/**
 * Fails the test if the call reports an error. The type of the result is only asserted: a call
 * that gives back null passes and returns null.
 */
async function must<T>(call: PromiseLike<{ data: T; error: unknown }>): Promise<NonNullable<T>> {
  const { data, error } = await call
  expect(error).toBeNull()
  return data as NonNullable<T>
}

/**
 * The test speaks of players by number: player 1 is `NAMES[0]`, and `readEntries` turns names back
 * into numbers.
 */
const NAMES = Array.from({ length: 20 }, (_, index) => `Игрок ${index + 1}`)

/** What a pad of paper beside the table would say. */
const paper = {
  out: [] as number[],
  reentries: 0,
  knockouts: new Map<number, number>(),
  takeOut(player: number, by: number) {
    this.out.push(player)
    this.knockouts.set(by, (this.knockouts.get(by) ?? 0) + 1)
  },
  // Undoes both halves of `takeOut`, so `by` must be the same player who was given there.
  takeBack(player: number, by: number) {
    this.out = this.out.filter((one) => one !== player)
    this.knockouts.set(by, (this.knockouts.get(by) ?? 0) - 1)
  },
}

it('ends a knockout evening with slips as a pad of paper would', async () => {
  tournament = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status, tournament_format, participation_fee, reentry_fee,
       starting_chips, reentry_chips, knockout_bounty, max_players, reentry_end_level)
     values ($1, 'Нокаут', now(), 'registration', 'knockout', 1000, 700, 10000, 10000, 50, 0, 8)`,
    [club],
  )
  const of_ = { p_tournament_id: tournament }
  await must(owner.rpc('register_players', { ...of_, p_people: NAMES.map((name) => ({ name })) }))

  const readEntries = async () => {
    const rows = await must(
      owner
        .from('tournament_registrations')
        .select('*, player:players(name)')
        .eq('tournament_id', tournament),
    )
    return new Map(rows.map((row) => [NAMES.indexOf(row.player.name) + 1, row]))
  }
  // Reads the entry anew each time, because `seen` and the number of re-entries have to match what
  // is stored now.
  const entryOf = async (player: number) => {
    const entry = (await readEntries()).get(player)
    if (!entry) throw new Error(`Nobody is called ${player}`)
    return entry
  }
  const ids = new Map([...(await readEntries())].map(([player, entry]) => [player, entry.player_id]))
  const idOf = (player: number) => ids.get(player) ?? ''

  // `seen` tells the backend which state the change was made from, and `changes` what to set.
  const confirmed = [...(await readEntries()).values()].map(({ id }, index) => {
    return {
      id,
      seen: { status: 'registered' },
      changes: { status: 'playing', chips: 10_000, seat_number: index + 1 },
    }
  })
  await must(owner.rpc('change_entries', { ...of_, p_changes: confirmed }))
  // The extra 77 on player 15 goes to whoever finally takes him out. Player 4 does so first but is
  // undone, so player 5 gets it.
  await must(
    owner
      .from('tournament_bounty_targets')
      .insert({ tournament_id: tournament, player_id: idOf(15), bounty_rps: 77 })
      .select('id'),
  )
  expect((await owner.rpc('start_tournament', { tournament_id_param: tournament })).error).toBeNull()

  // Player 17 goes out twice, the second time with one re-entry, so the count is read and not
  // assumed.
  const takeOut = async (player: number, by: number) => {
    const { reentries } = await entryOf(player)
    await must(
      owner.rpc('eliminate_player', {
        ...of_,
        p_player_id: idOf(player),
        p_knocker_id: idOf(by),
        p_reentries: reentries,
      }),
    )
    paper.takeOut(player, by)
  }
  const takeBack = async (player: number, by: number) => {
    expect((await owner.rpc('restore_player', { ...of_, p_player_id: idOf(player) })).error).toBeNull()
    paper.takeBack(player, by)
  }
  // `changeEntry` gives the new total of chips, but the backend is sent the difference as
  // `gained`. Where the operation leaves chips alone, the default makes that difference zero.
  const change = async (player: number, operation: EntryOperation) => {
    const entry = await entryOf(player)
    const { chips = entry.chips, ...changes } = changeEntry(entry, { reentry_chips: 10_000 }, operation)
    const { status, reentries, additional_sets } = entry
    const sent = {
      id: entry.id,
      seen: { status, reentries, additional_sets },
      changes,
      gained: chips - entry.chips,
    }
    await must(owner.rpc('change_entries', { ...of_, p_changes: [sent] }))
  }

  await takeOut(20, 1)
  // The wrong one: he is back, and the right one goes.
  await takeOut(19, 2)
  await takeBack(19, 2)
  await takeOut(18, 2)
  await takeOut(17, 3)
  // A re-entry for the wrong one who is out; he stays out in his place.
  await change(20, 'addReentry')
  // Nothing is written on `paper` for this pair, so player 20 must still hold the last place
  // afterwards.
  await change(20, 'undoReentry')
  // The right one comes back for good, and goes out later.
  await change(17, 'addReentry')
  paper.reentries++
  // Only the place is given up. Player 3 keeps the knockout, since the first exit of player 17 did
  // happen.
  paper.out = paper.out.filter((player) => player !== 17)
  // He had a price on his head.
  await takeOut(15, 4)
  await takeBack(15, 4)
  await takeOut(16, 4)
  await takeOut(15, 5)
  // Odd players fall to 1 and even ones to 2. With the earlier exits that makes nine knockouts for
  // player 1, seven for player 2 and one each for 3, 4 and 5.
  for (const player of [14, 19, 13, 17, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3])
    await takeOut(player, player % 2 ? 1 : 2)

  const chips = [...(await readEntries())].filter(([, entry]) => entry.status === 'playing')
  expect(chips.map(([player]) => player).sort()).toEqual([1, 2])
  // The counted chips put player 2 ahead of player 1. Together they hold 210 000, which is 21
  // stacks of 10 000 for 20 entries and one re-entry.
  const counted = chips.map(([player, { id }]) => {
    return { id, seen: { status: 'playing' }, changes: { chips: player === 2 ? 150_000 : 60_000 } }
  })
  await must(owner.rpc('change_entries', { ...of_, p_changes: counted }))
  await must(owner.functions.invoke('calculate-elo', { body: { tournament_id: tournament, finish: true } }))

  // By hand: 20 entries and one re-entry, a tenth of a point each rouble, to four places; the odd points are nobody's.
  const places = [2, 1, ...paper.out.toReversed()]
  const pool = 20 * 100 + paper.reentries * 70
  // The pool of 2070 gives 828, 558, 393 and 289. Rounding down leaves 2 points that are not
  // handed out.
  const prizes = [40, 27, 19, 14].map((percentage) => Math.floor((pool * percentage) / 100))
  const points = new Map(places.map((player, index) => [player, prizes[index] ?? 0]))
  // Player 5 finishes fifth without a prize, so his 77 points are the price of player 15 alone.
  points.set(5, (points.get(5) ?? 0) + 77)

  const readAll = async () => {
    const results = await must(
      owner
        .from('game_results')
        .select('player_id, position, elo_change')
        .eq('clan_id', club)
        .order('position'),
    )
    // Takes the overall rating and the club's rating side by side. This was the only tournament,
    // so both must show the same figures.
    const { rows } = await kit.database.run<{ id: string; ratings: number[] }>(
      `select player.id, array[player.elo_rating, player.games_played, player.wins,
         rating.elo_rating, rating.games_played, rating.wins] as ratings
       from players as player join club_ratings as rating on player_id = player.id and rating.clan_id = $1`,
      [club],
    )
    const ratings = new Map(rows.map((row) => [row.id, row.ratings]))
    return results.map(({ player_id, position, elo_change }) => {
      const [player] = [...ids].find(([, id]) => id === player_id) ?? []
      return [player, position, elo_change, ratings.get(player_id)]
    })
  }
  // Works from `places` and `points` as they are when called, so changing those two is enough to
  // move the expectation.
  const expected = () =>
    places.flatMap((player, index) => {
      // A deleted result leaves a gap: after the second is removed, the positions run 1, 3, 4 and
      // nobody moves up.
      if (!points.has(player)) return []
      const rating = 100 + (points.get(player) ?? 0)
      const wins = index ? 0 : 1
      return [[player, index + 1, points.get(player), [rating, 1, wins, rating, 1, wins]]]
    })
  expect(await readAll()).toEqual(expected())
  const knockouts = await must(
    owner.from('knockouts').select('eliminator_id, bounty_rps').eq('tournament_id', tournament),
  )
  // A knockout of player 15 also shows 50 here; the 77 is seen only in the points.
  for (const [player, count] of paper.knockouts) {
    const won = knockouts.filter(({ eliminator_id }) => eliminator_id === idOf(player))
    expect([player, won.map(({ bounty_rps }) => bounty_rps)]).toEqual([player, Array(count).fill(50)])
  }

  // The third and the fourth had been mixed up, and the result of the second is void.
  const resultOf = async (player: number) =>
    must(owner.from('game_results').select('id').eq('player_id', idOf(player)).single())
  const [, second = 0, third = 0, fourth = 0] = places
  const [, , thirds = 0, fourths = 0] = prizes
  const { id } = await resultOf(third)
  // Gives the third player position 4 and 289 points, while the one who held that position gets
  // 393. The two lines after the call make the same exchange in the expectation.
  const exchange = { p_result_id: id, p_position: 4, p_elo_change: fourths, p_others_change: thirds }
  expect((await owner.rpc('correct_game_result', exchange)).error).toBeNull()
  points.set(third, fourths).set(fourth, thirds)
  places.splice(2, 2, fourth, third)
  const { id: p_result_id } = await resultOf(second)
  expect((await owner.rpc('delete_game_result', { p_result_id })).error).toBeNull()
  points.delete(second)
  const entry = { p_tournament_id: tournament, p_player_id: idOf(second) }
  // His result is gone, but the registration of a player from a finished tournament must still be
  // refused.
  expect((await owner.rpc('remove_tournament_registration', entry)).error?.code).toBe('PT409')
  expect(await readAll()).toEqual(expected())

  const recount = async () => {
    await must(owner.rpc('recount_ratings', { p_clan_id: club }))
    await must(kit.clients.admin.rpc('recount_ratings', {}))
  }
  // Calculating once more must neither bring back the deleted result nor undo the exchange.
  await must(owner.functions.invoke('calculate-elo', { body: { tournament_id: tournament } }))
  await recount()
  expect(await readAll()).toEqual(expected())

  await must(owner.rpc('archive_tournament', of_))
  // The results have to outlive the tournament, because the recount that follows must arrive at
  // the same ratings.
  expect((await owner.rpc('delete_tournament_safe', of_)).error).toBeNull()
  await recount()
  expect(await readAll()).toEqual(expected())
})
