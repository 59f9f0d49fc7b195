/*
 * Enters two players into three tournaments of two clubs and compares the totals from the database
 * with entryMoney, the function that the application's own code counts by. If the rule changes in
 * one of the two places only, the first expectation fails.
 */
import { afterAll, expect, it } from 'vitest'
import { entryMoney } from '../../../src/tournament/record/money.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

it('adds up what each player has spent by the rule that screens count by', async () => {
  const [club, other] = [await database.foundClub(), await database.foundClub('Другой')]
  const present = { participation_fee: 1000, reentry_fee: 500, additional_fee: 300 }
  // An older tournament carries its price in buy_in and rebuy_cost, with zeros in the newer
  // columns. The 700 expected for the second player shows that buy_in counts when
  // participation_fee is 0.
  const older = { participation_fee: 0, buy_in: 700, reentry_fee: 0, rebuy_cost: 50, additional_fee: null }
  // The third tournament belongs to the other club, so it must add neither money nor a visit: two
  // tournaments are expected, not three.
  const held = [
    { start_time: '2025-01-10T19:00:00Z', clan_id: club, ...present },
    { start_time: '2025-01-20T19:00:00Z', clan_id: club, ...older },
    { start_time: '2025-01-20T19:00:00Z', clan_id: other, ...present },
  ]
  // The first re-entry was dearer.
  const entry = { reentries: 2, additional_sets: 1, ticket_id: null, earlier_terms: { reentry_fee: [600] } }
  const ticket_id = await database.insert('insert into tournament_tickets (player_id) values ($1)', [
    players.staff,
  ])
  // The record is filled from JSON by column name, and a column that the object lacks, such as
  // buy_in in the newer terms, becomes null.
  for (const tournament of held) {
    const id = await database.insert(
      `insert into tournaments (name, start_time, clan_id, participation_fee, buy_in, reentry_fee, rebuy_cost, additional_fee)
       select 'Вечер', start_time, clan_id, participation_fee, buy_in, reentry_fee, rebuy_cost, additional_fee
       from jsonb_populate_record(null::tournaments, $1)`,
      [JSON.stringify(tournament)],
    )
    // One is there by a ticket, which brings the club nothing.
    const byTicket = {
      reentries: 0,
      additional_sets: 0,
      earlier_terms: null,
      ticket_id: tournament === held[0] ? ticket_id : null,
    }
    for (const [player, { reentries, additional_sets, ticket_id, earlier_terms }] of [
      [players.player, entry],
      [players.staff, byTicket],
    ] as const)
      await database.run(
        `insert into tournament_registrations (tournament_id, player_id, reentries, additional_sets, ticket_id, earlier_terms)
         values ($1, $2, $3, $4, $5, $6)`,
        [id, player, reentries, additional_sets, ticket_id, earlier_terms],
      )
  }
  const read = async (span = {}) =>
    (await clients.owner.rpc('get_top_spenders', { p_clan_id: club, ...span })).data?.map((row) => [
      row.id,
      row.total,
      row.tournaments,
      row.of_players,
    ])
  // Whoever has spent more comes first, and each row repeats the number of players in the whole
  // list.
  expect(await read()).toEqual([
    [players.player, entryMoney(present, entry) + entryMoney(older, entry), 2, 2],
    [players.staff, 700, 2, 2],
  ])
  // Only the first tournament falls into this span. The first player owes 1000 for entry, 600 and
  // 500 for two re-entries and 300 for the addition, 2400 in all. The second came by ticket: he
  // has spent 0, but is still listed with one tournament.
  const tenth = { p_from: '2025-01-10T00:00:00Z', p_to: '2025-01-11T00:00:00Z' }
  expect(await read(tenth)).toEqual([
    [players.player, 2400, 1, 2],
    [players.staff, 0, 1, 2],
  ])
})
