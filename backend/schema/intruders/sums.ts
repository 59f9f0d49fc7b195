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
  // The city gives everybody a thousand.
  'entries on tickets are used or left': `
    select ticket.id, entry_count, paid from tournament_tickets as ticket cross join lateral (
      select count(*) as paid from tournament_registrations where ticket_id = ticket.id) as used
    where entry_count + paid > 1000`,
  'chips in play were sold': `
    select tournament.id, app.surplus(tournament.id) from tournaments as tournament
    where app.is_live(status) and app.surplus(tournament.id) <> 0
      and id not in (select tournament_id from watch.counted)`,
}

export async function findBrokenSums(database: TestDatabase): Promise<string[]> {
  const broken = await Promise.all(
    Object.entries(SUMS).map(async ([name, sql]) => {
      const { rows } = await database.run(sql)
      return rows.slice(0, 5).map((row) => `not so: ${name}\n    ${JSON.stringify(row)}`)
    }),
  )
  return broken.flat()
}
