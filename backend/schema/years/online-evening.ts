/*
 * Plays a cash game of two hands and then brings a tournament to the middle of a hand, through the
 * same database functions for players, administrators and the game server. One random server id
 * goes with the tending, opening and closing of hands, so these calls appear as the work of one
 * server. The steps build on each other: people need chips before seats, a hand must be opened
 * before it is closed, and the loser is removed only after leaving the table.
 */
import { randomUUID } from 'node:crypto'
import { accounts } from '../../server/testing-database.ts'
import type { Builder } from '../intruders/builder.ts'

const STACK = 1000
const RAKE = 10
const LOST = 100

/**
 * Hands at a cash table, where the loser has left for good, and one that is still played in a tournament: what others want
 * to change waits for its end.
 */
export async function playOnlineEvening({ run, as, add, serve, signUp }: Builder) {
  const winner = await signUp('Фёкла', 'fyokla@mail.ru')
  const other = await signUp('Фома', 'foma@mail.ru')
  const loser = await signUp('Фрол', 'frol@mail.ru')
  const people = [winner, other, loser]
  const table = await add('poker_tables', { name: 'Вечерний стол' })
  const server = randomUUID()
  const serveTable = (id?: string) =>
    serve(`select tend_poker($1, 'http://127.0.0.1:1', array[$2::uuid])`, server, id)
  // The index is the seat: winner 0, other 1, loser 2. The blinds, the dealer and the stacks given
  // below rely on this order.
  for (const [seat, { account, player }] of people.entries()) {
    await as(accounts.admin, `select admin_diamond_transaction($1, 5000, 'admin_add')`, [player])
    await as(account, 'select buy_poker_chips($1, $2, $3)', [table, player, STACK])
    await serve('select seat_poker_player($1, $2, $3)', table, player, seat)
  }
  await serveTable(table)

  // Both lists hold stacks by seat. The hand is opened, its id is read from the table, and it is
  // closed with a ready-made result, so no cards are really played.
  async function playHand(before: number[], after: number[]) {
    await serve('select open_poker_hand($1, $2)', server, table)
    const { rows } = await run<{ id: string }>(
      'select current_hand_id as id from poker_tables where id = $1',
      [table],
    )
    await serve('select close_poker_hand($1, $2, $3)', server, rows[0]?.id, {
      pot: 2 * LOST,
      rake: RAKE,
      small_blind: 10,
      big_blind: 20,
      ante: 0,
      shown_ms: 3000,
      dealer_seat: 2,
      small_blind_seat: 0,
      big_blind_seat: 1,
      community_cards: ['2c', '7d', 'Kh'],
      winners: [{ playerId: winner.player, playerName: 'Фёкла', amount: 2 * LOST - RAKE }],
      players: people.map(({ player }, seat) => ({
        player_id: player,
        seat_number: seat,
        stack_start: before[seat],
        stack_end: after[seat],
        hole_cards: ['As', 'Ad'],
        is_shown: false,
        bet_amount: LOST,
        is_folded: seat > 0,
        is_all_in: false,
      })),
      actions: [{ player_id: loser.player, seat_number: 2, phase: 'flop', action_type: 'fold' }],
    })
  }
  // The winner gets 200 - 10 = 190 from the pot, of which 100 was his own, so he gains 90 a hand
  // while the loser drops 100. After one hand the stacks are 1090, 1000 and 900, after two 1180,
  // 1000 and 800; the missing 10 a hand is the rake.
  const stacksAfter = (hands: number) => [STACK + hands * (LOST - RAKE), STACK, STACK - hands * LOST]
  await playHand(stacksAfter(0), stacksAfter(1))
  // An operator may keep hands for some days only.
  await run(`update poker_hands set completed_at = now() - interval '3 days' where table_id = $1`, [table])
  // Played after the update above, so this hand keeps its fresh time and the clearing that follows
  // meets one old hand and one new.
  await playHand(stacksAfter(1), stacksAfter(2))
  await serve('select forget_hands(1)')
  await as(loser.account, 'select leave_poker_table($1, $2)', [table, loser.player])
  await serve(`select note_poker_farewell($1, $2, 'Вы встали из-за стола')`, table, other.player)
  await as(accounts.admin, 'select remove_players(array[$1::uuid])', [loser.player])
  await as(winner.account, 'select buy_poker_chips($1, $2, 500)', [table, winner.player])

  // Only the two remaining people enter, because the loser's player has been removed by now.
  const announceTournament = async (name: string) => {
    const [made] = await as(accounts.admin, 'select create_online_tournament($1, $2) as id', [
      { name, buy_in: 100, starting_chips: 5000 },
      [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
    ])
    for (const { account, player } of [winner, other])
      await as(account, 'select enter_online_tournament($1, $2)', [made?.id, player])
    return made?.id
  }
  // Deleted with two people already entered, so that a cancelled tournament is part of the past
  // too.
  await as(accounts.admin, 'select delete_online_tournament($1)', [await announceTournament('Не состоится')])
  const tournament = await announceTournament('Раздача идёт')
  await serve('select start_online_tournament_with_seating($1)', tournament)
  // The first cards come seconds after the start.
  await run('update online_poker_tournaments set deals_at = now() where id = $1', [tournament])
  // The table isn't created here; it is looked up by its tournament after the start with seating.
  const { rows } = await run<{ id: string }>('select id from poker_tables where tournament_id = $1', [
    tournament,
  ])
  await serveTable(rows[0]?.id)
  // This hand is deliberately not closed, so the change of the stack below comes while it is still
  // being played.
  await serve('select open_poker_hand($1, $2)', server, rows[0]?.id)
  await as(accounts.admin, `select change_online_stack($1, $2, 'add', 100)`, [tournament, winner.player])
}
