import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
const players: string[] = []

type Phase = 'preflop' | 'flop' | 'turn'
/** Who does what: the place in `players`, the act, and what he has then bet on the street. */
type Deed = [Phase, number, 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'all-in', number?]

interface Hand {
  board: string[]
  folded: number[]
  won: number
  deeds: Deed[]
}

const FLOP = ['2c', '7d', 'Kh']

/** The first player is watched: he is the small blind, the last one the button. */
const HANDS: Hand[] = [
  // Raised, three-bet by the first, who bets the flop and wins without a showdown.
  {
    board: FLOP,
    folded: [1, 2],
    won: 0,
    deeds: [
      ['preflop', 2, 'raise', 60],
      ['preflop', 0, 'raise', 180],
      ['preflop', 1, 'fold'],
      ['preflop', 2, 'call', 180],
      ['flop', 0, 'bet', 200],
      ['flop', 2, 'fold'],
    ],
  },
  // Called, and given up against the raiser's bet.
  {
    board: FLOP,
    folded: [0, 1],
    won: 2,
    deeds: [
      ['preflop', 2, 'raise', 60],
      ['preflop', 0, 'call', 60],
      ['preflop', 1, 'fold'],
      ['flop', 0, 'check'],
      ['flop', 2, 'bet', 90],
      ['flop', 0, 'fold'],
    ],
  },
  // All-in as a call, then nothing is left to decide.
  {
    board: [...FLOP, '3s', '9d'],
    folded: [1],
    won: 0,
    deeds: [
      ['preflop', 2, 'all-in', 900],
      ['preflop', 0, 'all-in', 700],
      ['preflop', 1, 'fold'],
    ],
  },
  // With no more than the big blind nobody raises.
  {
    board: [...FLOP, '3s', '9d'],
    folded: [2],
    won: 1,
    deeds: [
      ['preflop', 2, 'fold'],
      ['preflop', 0, 'all-in', 20],
      ['preflop', 1, 'check'],
    ],
  },
  // His blind is no choice of his.
  {
    board: [],
    folded: [0, 1],
    won: 2,
    deeds: [
      ['preflop', 2, 'raise', 60],
      ['preflop', 0, 'fold'],
      ['preflop', 1, 'fold'],
    ],
  },
]

beforeAll(async () => {
  kit = await startTestBackend()
  const { database } = kit
  for (const name of ['Анна', 'Борис', 'Вера'])
    players.push(await database.insert('insert into players (name) values ($1)', [name]))
  for (const [number, { board, folded, won, deeds }] of HANDS.entries()) {
    const hand = await database.insert(
      `insert into poker_hands (hand_number, community_cards, dealer_seat, small_blind_seat, big_blind_seat, big_blind, completed_at)
       values ($1, $2, 2, 0, 1, 20, now())`,
      [number, board],
    )
    for (const [seat, player] of players.entries())
      await database.run(
        `insert into poker_hand_players
           (hand_id, player_id, seat_number, stack_start, stack_end, bet_amount, is_folded, won_amount)
         values ($1, $2, $3, 1000, 1000, 10, $4, $5)`,
        [hand, player, seat, folded.includes(seat), seat === won ? 100 : 0],
      )
    for (const [order, [phase, seat, act, amount]] of deeds.entries())
      await database.run(
        `insert into poker_actions (hand_id, player_id, seat_number, phase, action_type, amount, action_order)
         values ($1, $2, $3, $4, $5, $6, $7)`,
        [hand, players[seat], seat, phase, act, amount, order],
      )
  }
})
afterAll(() => kit.close())

it('counts what somebody did when he had the chance', async () => {
  const { data } = await kit.clients.visitor.rpc('get_play_figures', { p_player_id: String(players[0]) })
  expect(data?.map(({ part }) => part).sort()).toEqual(['SB', 'all', 'newest'])
  expect(data?.find(({ part }) => part === 'all')).toEqual({
    part: 'all',
    hands: 5,
    vpip: 4,
    pfr: 1,
    three_bets: 1,
    three_bet_chances: 4,
    bets: 1,
    calls: 0,
    cbets: 1,
    cbet_chances: 1,
    cbet_folds: 1,
    cbets_faced: 1,
    flops: 4,
    showdowns: 2,
    showdowns_won: 1,
  })
})
