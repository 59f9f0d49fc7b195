/*
 * Holds the prize calculation in TypeScript and the payout done by the database to one expected
 * list. Each table row goes through `findPrizes`, then a real tournament with the same settings is
 * inserted, filled, given payouts and ended, and what its top places received is read back. Cases
 * share one backend but create their own tournament and players, so nothing is cleared between
 * them.
 */
import { afterAll, expect, it } from 'vitest'
import { findPrizes, formatPrize } from '../../../src/poker/tournaments/prizes.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
afterAll(close)

interface Place {
  id: string
  amount: number
  points: number
  tickets: number
}

// Columns are name, entrants, buy-in, guarantee, top places given tickets, and the expected
// `amount+points+tickets` by place. Points are 2% of the amount, rounded down: 770 gives 15. With
// a guarantee of 999 against a pool of 30 × 10 = 300, shares of 40, 30, 20 and 10% round down to
// 399, 299, 199 and 99, and the 3 left over go to first place, making 402.
it.each([
  ['a pool and tickets', 2, 1000, 0, 1, ['2000+40+1']],
  ['two places', 10, 1000, 0, 3, ['6000+120+3', '4000+80+2', '0+0+1']],
  ['odd diamonds', 20, 77, 0, 0, ['770+15+0', '462+9+0', '308+6+0']],
  ['a guarantee above the pool', 30, 10, 999, 0, ['402+8+0', '299+5+0', '199+3+0', '99+1+0']],
  ['six places', 50, 100, 0, 2, ['1750+35+2', '1250+25+1', '750+15+0', '500+10+0', '400+8+0', '350+7+0']],
  ['tickets alone', 9, 0, 0, 4, ['0+0+4', '0+0+3', '0+0+2', '0+0+1']],
  ['tickets for five', 9, 0, 0, 5, ['0+0+5', '0+0+4', '0+0+3', '0+0+2', '0+0+1']],
  ['tickets for six', 9, 0, 0, 6, ['0+0+5', '0+0+4', '0+0+3', '0+0+2', '0+0+1', '0+0+1']],
  ['more places than there are tickets for', 9, 0, 0, 7, ['0+0+3', '0+0+2', '0+0+1']],
])(
  'promises what it pays: %s',
  async (name, entrants, buy_in, guaranteed_prize_pool, tickets_for_top, told) => {
    const tell = (places: readonly Omit<Place, 'id'>[]) =>
      places.map(({ amount, points, tickets }) => `${amount}+${points}+${tickets}`)
    const settings = { buy_in, guaranteed_prize_pool, tickets_for_top, prize_pool: buy_in * entrants }
    expect(tell(findPrizes(settings, entrants))).toEqual(told)

    const { data } = await clients.service
      .from('online_poker_tournaments')
      .insert({ name, status: 'running', max_players: 100, starting_chips: 1000, ...settings })
      .select('id')
      .single()
    const id = data?.id ?? ''
    // Chips run from 1 to the number of entrants, so no two players tie on them.
    await database.run(
      `with made as (insert into players (name) select 'Игрок ' || n from generate_series(1, ${entrants}) as n returning id)
       insert into online_poker_tournament_participants (tournament_id, player_id, status, chips)
         select $1, id, 'playing', row_number() over () from made`,
      [id],
    )
    await database.run('select app.set_online_payouts($1)', [id])
    const steered = await clients.admin.rpc('steer_online_tournament', {
      p_tournament_id: id,
      p_action: 'end',
    })
    expect(steered.data?.error).toBeNull()
    // Points are read as the rating above 100, which relies on new players starting there. The
    // limit drops the unpaid places, and a player without a ticket counts as 0.
    const { rows } = await database.run<Place>(
      `select entry.player_id as id, prize_amount as amount, elo_rating - 100 as points,
         coalesce(entry_count, 0) as tickets
       from online_poker_tournament_participants as entry join players on players.id = entry.player_id
         left join tournament_tickets as ticket on ticket.player_id = entry.player_id
       where tournament_id = $1 order by entry.finish_position limit $2`,
      [id, told.length],
    )
    expect(tell(rows)).toEqual(told)
    // Counted anew, as when a club's tournament ends, the points stay.
    await database.run('select app.recount_players(array[$1::uuid])', [rows[0]?.id])
    const { rows: after } = await database.run(
      'select elo_rating - 100 as points from players where id = $1',
      [rows[0]?.id],
    )
    expect(after).toEqual([{ points: rows[0]?.points }])
  },
)

// Parts worth zero are left out, and the Russian noun follows the count.
it('says in one way what is won', () => {
  expect(formatPrize({ amount: 600, points: 12, tickets: 2 })).toBe(
    '600 💎 + 12\u00a0RPS + 2 входа на офлайн',
  )
  expect(formatPrize({ amount: 0, points: 0, tickets: 1 })).toBe('1 вход на офлайн')
})
