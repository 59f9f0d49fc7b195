/*
 * Fills a backend with one large club, compares the figures that its owner reads with the rows
 * behind them, and then deletes the club. Both tests use the same club and the second ends it, so
 * their order must stay.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { addLargeClub } from '../../demo/large-club.ts'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
let club: string
/**
 * The expected figures follow from these sizes: of 20 tournaments one runs and one is scheduled,
 * and the 18 finished ones with 10 entrants each give 180 results.
 */
const SIZE = { members: 30, tournaments: 20, entrants: 10, days: 20 }

beforeAll(async () => {
  kit = await startTestBackend()
  club = await addLargeClub(kit.database.run, kit.players.owner, SIZE)
})
afterAll(() => kit.close())

const readFigures = async () => {
  // The days are given as their local midnights, oldest first, and the answer holds one count for
  // each.
  const midnight = new Date().setHours(0, 0, 0, 0)
  const days = [2, 1, 0].map((ago) => new Date(midnight - ago * 86_400_000).toISOString())
  const { data } = await kit.clients.owner.rpc('get_club_figures', { p_clan_id: club, p_days: days })
  return data?.[0]
}

it('counts a club’s whole past, and each of the last days by itself', async () => {
  const figures = await readFigures()
  expect(figures).toMatchObject({
    tournaments: 20,
    finished: 18,
    running: 1,
    scheduled: 1,
    members: 30,
    results: 180,
  })
  // Points are gains only: a result of -30 adds 0 and takes nothing off the sum.
  const { rows } = await kit.database.run(
    `select sum(greatest(elo_change, 0))::int as points from game_results
     where tournament_id in (select id from tournaments where clan_id = $1)`,
    [club],
  )
  expect(rows).toEqual([{ points: figures?.points }])
  expect(figures?.finished_by_day).toHaveLength(3)
  expect(figures?.results_by_day?.some((count) => count > 0)).toBe(true)
})

it('a club that ends takes its tournaments along; what its players have won stays theirs', async () => {
  const rated = 'select sum(elo_rating)::int as sum, count(*)::int as players from players'
  const before = (await kit.database.run(rated)).rows
  const { clients } = kit
  const end = (member: 'staff' | 'owner') =>
    clients[member].from('clans').delete().eq('id', club).select('id')
  // A delete that isn't allowed reports no error here, it just matches no row. The returned ids
  // tell the two cases apart.
  expect((await end('staff')).data).toEqual([])
  expect((await end('owner')).data).toHaveLength(1)
  // Neither the sum of ratings nor the number of players may change with the club's end.
  expect((await kit.database.run(rated)).rows).toEqual(before)
  const { data } = await clients.owner.from('game_results').select('id').eq('player_id', kit.players.owner)
  expect(data?.length).toBeGreaterThan(0)
  expect((await clients.service.from('tournaments').select('id').eq('clan_id', club)).data).toEqual([])
})
