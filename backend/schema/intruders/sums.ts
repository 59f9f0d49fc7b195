/*
 * Runs a fixed set of SQL queries against a test database, each of which returns rows only where a
 * rule over the whole data is broken. The findings become one flat list of messages, so an empty
 * list means that every rule held. Two of the queries read tables in the schema `watch`, which
 * must have been set up before.
 */
import type { TestDatabase } from '../../server/testing-database.ts'

/** Each names rows that mustn't be. */
const SUMS: Record<string, string> = {
  'diamonds are their movements': `
    select player_id, balance, moved from diamond_wallets left join (
      select player_id, sum(amount) as moved from diamond_transactions group by 1) as movements using (player_id)
    where balance <> coalesce(moved, 0)`,
  'credits are their movements': `
    select player_id, balance, moved from player_balances left join (
      select player_id, sum(amount) as moved from credit_movements group by 1) as movements using (player_id)
    where balance <> coalesce(moved, 0)`,
  'what was brought to the tables lies there': 'select * from app.poker_books where missing <> 0',
  'results are of those who have played': `
    select result.id, tournament_id, player_id from game_results as result
    where tournament_id in (select id from tournaments) and not exists (
      select from tournament_registrations as entry
      where (entry.tournament_id, entry.player_id) = (result.tournament_id, result.player_id))`,
  'ratings follow from results': 'select * from recount_ratings(null, true) where changed > 0',
  'a ticket has no more entries than it had': `
    select step, ticket, sum(entries) as more from watch.tickets group by step, tx, ticket having sum(entries) > 0`,
  'chips in play were sold': `
    select tournament.id, app.surplus(tournament.id) from tournaments as tournament
    where app.is_live(status) and app.surplus(tournament.id) <> 0
      and id not in (select tournament_id from watch.counted)`,
}

export async function findBrokenSums(database: TestDatabase): Promise<string[]> {
  // The queries are started together, but the messages keep the order of SUMS. One query that
  // fails makes the whole check reject.
  const broken = await Promise.all(
    Object.entries(SUMS).map(async ([name, sql]) => {
      const { rows } = await database.run(sql)
      // Five rows are enough to show a broken rule; no rows give an empty list, which vanishes in
      // `flat`.
      return rows.slice(0, 5).map((row) => `not so: ${name}\n    ${JSON.stringify(row)}`)
    }),
  )
  return broken.flat()
}
