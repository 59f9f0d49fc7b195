/*
 * Seeds a database once and then asks it whether the demo data agree with themselves. Each entry
 * of `contradictions` is a query that finds offending rows and becomes a test of its own, which
 * passes when nothing comes back. The tests only read, so they can share the one database and run
 * in any order.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Database } from '../server/database/database.ts'
import { readSettings } from '../server/settings.ts'
import { openCopy } from '../server/testing-database.ts'
import { seedDemo } from './seed.ts'

/**
 * Assigned in `beforeAll`, so it may be used inside tests but not while they are being declared.
 */
let database: Database

beforeAll(async () => {
  database = await openCopy()
  // Goes through the same function that fills a real demo, including the recounting at its end;
  // the queries therefore check derived ratings and totals as well as inserted rows.
  await seedDemo(database, readSettings())
})
afterAll(() => database.close())

/** Each lists the rows that contradict others. */
const contradictions = {
  'what is over has ended before now': 'select name from tournaments where finished_at > now()',
  'the stacks of a tournament are all that was bought': `
    select name from tournaments join tournament_registrations as entry on tournament_id = tournaments.id
    group by tournaments.id having sum(chips) <>
      sum(starting_chips + reentries * reentry_chips + additional_sets * additional_chips)`,
  'places have no gaps': `
    select name from tournaments join tournament_registrations on tournament_id = tournaments.id
    where final_position is not null group by tournaments.id
    having max(final_position) - min(final_position) >= count(distinct final_position)
      or count(distinct final_position) <> count(*) or max(final_position) <>
      (select count(*) from tournament_registrations
       where tournament_id = tournaments.id and status in ('playing', 'eliminated'))`,
  'nobody shares a seat': `
    select seat_number from tournament_registrations where seat_number is not null
    group by tournament_id, seat_number having count(*) > 1`,
  'each result starts from the rating that the last one left': `
    select * from (
      select elo_before, lag(elo_after) over (partition by player_id, clan_id order by created_at) as last
      from game_results where clan_id is not null
    ) as results where elo_before <> last`,
  'club ratings are what the results led to': `
    select name from club_ratings as rating join players on players.id = player_id
    where rating.elo_rating <> (
      select elo_after from game_results as result
      where result.player_id = rating.player_id and result.clan_id = rating.clan_id
      order by created_at desc limit 1)`,
  'wallets hold what their movements add up to': `
    select balance from diamond_wallets as wallet
    where balance <> (select sum(amount) from diamond_transactions where wallet_id = wallet.id)`,
  'a hand neither makes chips nor loses any': `
    select hand_id from poker_hand_players group by hand_id having sum(stack_start) <> sum(stack_end)`,
  'whoever has no account plays in the club that has noted him': `
    select name from players join (
      select player_id, clan_id from clan_members
      union all select player_id, clan_id from game_results
      union all select player_id, clan_id from tournament_registrations join tournaments on tournaments.id = tournament_id
      union all select player_id, null from online_poker_tournament_participants
      union all select player_id, null from club_staff
      union all select player_id, null from diamond_wallets
      union all select player_id, null from poker_hand_players
    ) as known on player_id = players.id
    where user_id is null and bot_kind is null and known.clan_id is distinct from players.clan_id group by name`,
  'what was brought to cash tables lies there': 'select * from app.poker_books where missing <> 0',
}

// The key becomes the title of the test. In SQL a comparison with null lists nothing: a player's
// first result, which has no predecessor, passes, and so does a club rating without results. As
// for places, 28 still playing of 34 leaves 29 to 34: six different ones, a distance of 5, and the
// highest equal to the number of entries.
it.each(Object.entries(contradictions))('%s', async (_, sql) => {
  // Compares with an empty list instead of counting, so that a failure prints the names or ids
  // that are wrong.
  expect((await database.run(sql)).rows).toEqual([])
})

it('seats the player account in the tournament that is running', async () => {
  const { rows } = await database.run<{ seat_number: number; seconds: number }>(
    `select seat_number, app.seconds_left(tournaments) as seconds from tournaments
     join tournament_registrations on tournament_id = tournaments.id
     join players on players.id = player_id join auth.users on users.id = user_id
     where tournaments.status = 'running' and users.email = 'player@tavrello.local'`,
  )
  // The list must have exactly one row, so a second running tournament with this player fails as
  // well. A null seat fails too, since it is no number.
  expect(rows).toMatchObject([{ seat_number: expect.any(Number) }])
  // The clock goes on while the tests run, hence no exact value; the level must merely not be over
  // yet.
  expect(rows[0]?.seconds).toBeGreaterThan(0)
})
