/*
 * Puts people at a cash table, then opens tournaments through one helper and brings each to its
 * own stage. Entrants and the starts flag decide how far the helper goes; what is called on the
 * returned id does the rest. The running tournament is then edited by hand, in the entry and in
 * the seat alike, to give it a player without chips.
 */
import type { Builder, Person } from './builder.ts'

/** A cash table, and tournaments: one to come, one that is played, one that is over, one that was called off, and one for bots. */
export async function playOnline({ run, as, add }: Builder, [head, anna, patient, late]: Person[]) {
  const cash = await add('poker_tables', { name: 'Кэш' })
  // Each buys 1000 chips under his own account before he is seated; the index gives seats 0, 1 and
  // 2.
  for (const [seat, person] of [head, anna, late].entries()) {
    await as(person?.account ?? '', 'select buy_poker_chips($1, $2, 1000)', [cash, person?.player])
    await run('select seat_poker_player($1, $2, $3)', [cash, person?.player, seat])
  }
  // Its game server went away in the middle of it.
  await add('poker_hands', { table_id: cash })

  // Without entrants the buy-in is 0 and rebuys are off; otherwise they are 100 and on. Levels and
  // entries are in place before the start.
  async function open(name: string, entrants: (Person | undefined)[], starts = true) {
    const buy_in = entrants.length ? 100 : 0
    const tournament_id = await add('online_poker_tournaments', {
      name,
      buy_in,
      rebuy_enabled: buy_in > 0,
      tickets_for_top: 0,
      players_per_table: 2,
    })
    // Blinds grow with the level: 10 and 20, then 20 and 40, then 30 and 60.
    for (const level of [1, 2, 3])
      await add('online_poker_tournament_levels', {
        tournament_id,
        level,
        small_blind: 10 * level,
        big_blind: 20 * level,
        duration: 3000,
      })
    for (const person of entrants)
      await as(person?.account ?? '', 'select enter_online_tournament($1, $2)', [
        tournament_id,
        person?.player,
      ])
    if (starts) await run('select start_online_tournament_with_seating($1)', [tournament_id])
    return tournament_id
  }
  await open('Сателлит', [head, anna], false)
  await open('Проба', [], false)
  await run('select delete_online_tournament($1)', [await open('Не состоится', [head, anna], false)])
  await run(`select steer_online_tournament($1, 'end')`, [await open('Прошлый сателлит', [head, anna])])
  // Three entrants with two to a table cannot all sit together. Once they sit as a pair and one
  // alone, the pair includes head or anna, so the query below finds somebody.
  const played = await open('Идёт', [head, anna, patient])
  // Of two who sit together one has lost everything. By now one table has room for all.
  const { rows: busted } = await run<{ player_id: string; table_id: string }>(
    `select player_id, table_id from online_poker_tournament_participants as entry
     where tournament_id = $1 and player_id in ($2, $3) and 2 = (
       select count(*) from poker_table_players as seat where seat.table_id = entry.table_id) limit 1`,
    [played, head?.player, anna?.player],
  )
  // Both updates use this same pair of ids, so the entry's chips and the seat's stack drop to 0
  // for the same player at the same table.
  const seat = [busted[0]?.player_id, busted[0]?.table_id]
  await run(
    `update online_poker_tournament_participants
     set chips = 0, busted_in = 'a hand', busted_at = now(), busted_stack = 100, rebuy_until = now() + interval '1 day'
     where player_id = $1 and table_id = $2`,
    seat,
  )
  await run('update poker_table_players set stack = 0 where player_id = $1 and table_id = $2', seat)
  await run('update poker_tables set max_players = 9 where tournament_id = $1', [played])
  // Two bots share the kind online, and only the cash one is banned.
  for (const bot_kind of ['online', 'online', 'cash', 'test']) {
    const bot = await add('players', { name: 'Бот', bot_kind, email: 'bot@test.invalid' })
    if (bot_kind === 'cash') await add('poker_bans', { player_id: bot, reason: 'Сговор' })
  }
}
