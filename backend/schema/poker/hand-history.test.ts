/*
 * Checks what the hand history gives to a player, to others at his table and to an administrator.
 * addHand writes one fixed hand straight into the tables, and readHands asks for the player's
 * hands as whichever member is named. The tests share one database and depend on their order: the
 * search test counts the hands left by those before it and needs the owner to be deleted already.
 */
import { afterAll, expect, it } from 'vitest'
import type { HandHistoryItem } from '../../../src/poker/hands/hand-record.ts'
import { buildReplayData } from '../../../src/poker/hands/replay/replay.ts'
import { startTestBackend } from '../../server/testing.ts'
import type { Member } from '../../server/testing-database.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

/** The player calls the owner's 100, the staff has folded his small blind; nobody bets any more. */
const SEATS = [
  { member: 'player', end: 1110, bet: 100, won: 210, cards: ['As', 'Ad'], isShown: true },
  { member: 'staff', end: 990, bet: 10, won: 0, cards: ['Kc', 'Kd'], isShown: false },
  { member: 'owner', end: 900, bet: 100, won: 0, cards: ['7h', '2c'], isShown: true },
] as const
/**
 * An amount is what the player has then bet on the street in all, not what he adds. The raise to
 * 100 comes from the big blind of 20 and so puts in 80.
 */
const ACTIONS = [
  [0, 'call', 20],
  [1, 'fold', 10],
  [2, 'raise', 100],
  [0, 'call', 100],
] as const

async function addHand(table?: string): Promise<string> {
  const winners = JSON.stringify([{ playerId: players.player, amount: 210 }])
  const hand = await database.insert(
    `insert into poker_hands (pot, community_cards, small_blind_seat, big_blind_seat, small_blind, big_blind,
        winners, completed_at, table_id)
      values (210, '{2s,3s,4s,9d,9h}', 1, 2, 10, 20, $1, now(), $2)`,
    [winners, table],
  )
  // The place in SEATS is the seat. Stacks add up: the winner ends with 1000 - 100 + 210 = 1110,
  // and the three still hold 3000 together. Whoever showed no cards is stored as folded, hence
  // "not $8".
  for (const [seat, { member, end, bet, won, cards, isShown }] of SEATS.entries())
    await database.insert(
      `insert into poker_hand_players (hand_id, player_id, seat_number, stack_start, stack_end, bet_amount,
          won_amount, hole_cards, is_shown, is_folded)
        values ($1, $2, $3, 1000, $4, $5, $6, $7, $8, not $8)`,
      [hand, players[member], seat, end, bet, won, cards, isShown],
    )
  for (const [order, [seat, act, amount]] of ACTIONS.entries())
    await database.insert(
      `insert into poker_actions (hand_id, player_id, seat_number, phase, action_type, amount, action_order)
        values ($1, $2, $3, 'preflop', $4, $5, $6)`,
      [hand, players[SEATS[seat].member], seat, act, amount, order],
    )
  return hand
}

/**
 * Asks for the hands of the same player whoever is calling, so that any other member is asking for
 * somebody else's history.
 */
async function readHands(member: Member, more: { p_limit?: number; p_before?: string } = {}) {
  const { data, error } = await clients[member].rpc('get_poker_hands', {
    p_player_id: players.player,
    ...more,
  })
  return { hands: data as unknown as HandHistoryItem[], error }
}

it('shows a player his hands with the cards that he may see, and nobody else', async () => {
  const first = await addHand()
  const last = await addHand()
  const { hands } = await readHands('player', { p_limit: 1 })
  expect(hands).toMatchObject([
    { id: last, players: [{ holeCards: ['As', 'Ad'] }, {}, { holeCards: ['7h', '2c'] }] },
  ])
  // The empty object above matches anything, so the missing cards of the folded seat need a check
  // of their own.
  expect(hands[0]?.players[1]?.holeCards).toBeUndefined()
  expect((await readHands('player', { p_before: last })).hands).toMatchObject([{ id: first }])
  // The staff member sat in both hands and is refused all the same, because the history asked for
  // is not his.
  expect((await readHands('staff')).error).toMatchObject({ code: '42501' })
})

it('leaves a hand whole when somebody who played it is deleted', async () => {
  const hand = await addHand()
  // The owner stays deleted for the rest of the tests, while hands added later still name his id.
  await database.run('delete from players where id = $1', [players.owner])
  const { data } = await clients.admin.rpc('get_poker_hand', { p_hand_id: hand })
  const kept = data as unknown as HandHistoryItem
  expect(kept.players.map(({ playerName, holeCards }) => [playerName, holeCards?.[0]])).toEqual([
    ['player', 'As'],
    ['staff', 'Kc'],
    ['Удалённый игрок', '7h'],
  ])
  // The pot step by step: blinds 10 + 20 = 30, the call of 20 makes 50, the fold changes nothing,
  // the raise to 100 adds 80, the last call adds 80 more, and at the end 210 is paid out.
  expect(buildReplayData(kept).map(({ table }) => table.pot)).toEqual([30, 50, 50, 130, 210, 0])
  // Even somebody who played the hand may not read it through this function, which shows the
  // administrator the folded cards too.
  expect((await clients.player.rpc('get_poker_hand', { p_hand_id: hand })).error?.code).toBe('42501')
})

it('finds hands by number, day, table, tournament and player, also those of whom is gone', async () => {
  const openTable = (name: string, tournament?: string) =>
    database.insert(`insert into poker_tables (name, table_type, tournament_id) values ($1, $2, $3)`, [
      name,
      tournament ? 'tournament' : 'cash',
      tournament,
    ])
  const cup = await database.insert(`insert into online_poker_tournaments (name) values ('Кубок ёлки')`)
  const inCup = await addHand(await openTable('Стол 1', cup))
  const atTable = await addHand(await openTable('Тихий'))
  const older = await addHand()
  // Made last but dated a week back, so it is the one hand older than a day and comes after the
  // others in the list.
  await database.run(`update poker_hands set created_at = now() - interval '7 days' where id = $1`, [older])
  const { rows } = await database.run('select hand_number from poker_hands where id = $1', [older])
  const find = async (wanted: { p_sought?: string; p_until?: string; p_limit?: number }) => {
    const { data } = await clients.admin.rpc('find_poker_hands', wanted)
    return data?.map(({ id }) => id)
  }
  expect(await find({ p_sought: `#${rows[0]?.hand_number}` })).toEqual([older])
  // Found without regard to case and with "е" for "ё".
  expect(await find({ p_sought: 'кубок елки' })).toEqual([inCup])
  expect(await find({ p_sought: 'ТИХ' })).toEqual([atTable])
  expect(await find({ p_until: new Date(Date.now() - 86_400_000).toISOString() })).toEqual([older])
  // Looks for the name that stands in for a deleted player. The limit cuts the rows to two, while
  // "found" counts all matches: 2 hands of the first test, 1 of the second and 3 of this one.
  const { data } = await clients.admin.rpc('find_poker_hands', { p_sought: 'удаленный', p_limit: 2 })
  expect(data).toMatchObject([
    { id: atTable, table_name: 'Тихий', found: 6 },
    { id: inCup, tournament_name: 'Кубок ёлки', found: 6 },
  ])
  expect((await clients.player.rpc('find_poker_hands', {})).error?.code).toBe('42501')
})

it.each([
  [
    'as text',
    `'"[{\\"playerId\\": \\"someone\\", \\"amount\\": 210}]"'`,
    [{ playerId: 'someone', amount: 210 }],
  ],
  ['as text that is cut off', `'"[{"'`, []],
  ['not at all', 'null', []],
])(
  'reads a hand of another game server that stores the winners %s, and no final stacks',
  async (_, winners, read) => {
    const hand = await addHand()
    // The value is put in as SQL and not as a parameter, because one of the cases is the keyword
    // null and the others are quoted literals.
    await database.run(`update poker_hands set winners = ${winners} where id = $1`, [hand])
    await database.run('update poker_hand_players set stack_end = null where hand_id = $1', [hand])
    const { hands } = await readHands('player', { p_limit: 1 })
    expect(hands).toMatchObject([{ id: hand, winners: read }])
    // With no final stack stored it is worked out from the rest: 1000 - 100 + 210 = 1110, 1000 -
    // 10 = 990 and 1000 - 100 = 900.
    expect(hands[0]?.players.map(({ stackEnd }) => stackEnd)).toEqual([1110, 990, 900])
  },
)
