/*
 * Builds a list of table states by playing one fixed hand. Each step is a function from a state to
 * the next that copies what it changes, so earlier states stay as they were. The steps run in
 * order over a waiting table, and each result is both kept and given to the step after it. Bets go
 * into the pot as they are made, so a new street merely clears them, and the payout empties the
 * pot into the winners' stacks.
 */
import type { ShownPlayer } from '../protocol.ts'
import type { Phase, TablePlayer, TableState } from './table-state.ts'

/** Nine players, one all-in before the flop, a side pot that two of them share. The viewer sits at seat 0. */

export const RECORDED_HERO = { seat: 0, cards: ['As', 'Kd'] } as const

/**
 * The index is the seat number. Players keep this order in each state, so `state.players[seat]`
 * finds a player by his seat.
 */
const SEATS: [name: string, stack: number, avatar: number][] = [
  ['Артём Волков', 12_400, 4],
  ['Nikita_Hawk', 8_050, 7],
  ['Ольга Ремизова', 15_300, 11],
  ['Тимур', 850, 2],
  ['Константин Великолепный', 21_750, 15],
  ['Марина Зорина', 6_200, 9],
  ['Лёва', 4_000, 18],
  ['Iron Wolf', 9_900, 21],
  ['Саша Белых', 11_100, 13],
]

const waiting: TableState = {
  handId: null,
  phase: 'waiting',
  pot: 0,
  communityCards: [],
  currentPlayerSeat: null,
  dealerSeat: 6,
  smallBlindSeat: 7,
  bigBlindSeat: 8,
  smallBlind: 50,
  bigBlind: 100,
  players: SEATS.map(([name, stack, avatar], seatNumber) => ({
    playerId: `recorded-${seatNumber}`,
    name,
    stack,
    avatarUrl: `/assets/poker-avatar-${avatar}.png`,
    seatNumber,
    betAmount: 0,
    holeCards: ['??', '??'],
  })),
}

const change = (state: TableState, seat: number, changes: (player: TablePlayer) => Partial<TablePlayer>) => ({
  ...state,
  players: state.players.map((one) => (one.seatNumber === seat ? { ...one, ...changes(one) } : one)),
})

/** A player acts; `total` is what he has then bet on this street. */
const act =
  (seat: number, lastAction: string, total?: number, next?: number) =>
  (state: TableState): TableState => {
    // Only the difference is paid: seat 0 has bet 300 and calls to 850, so 550 leaves his stack.
    // Without a `total`, as for a check or a fold, nothing is paid.
    const paid = total === undefined ? 0 : total - (state.players[seat]?.betAmount ?? 0)
    const acted = change(state, seat, (player) => ({
      lastAction,
      stack: player.stack - paid,
      betAmount: player.betAmount + paid,
      isFolded: lastAction === 'fold',
      isAllIn: lastAction === 'allin',
    }))
    // Without `next` nobody is to act, as when the betting on a street is over.
    return { ...acted, pot: state.pot + paid, currentPlayerSeat: next ?? null }
  }

const street =
  (phase: Phase, cards: string[], next: number | null) =>
  (state: TableState): TableState => ({
    ...state,
    phase,
    communityCards: [...state.communityCards, ...cards],
    currentPlayerSeat: next,
    players: state.players.map((one) => ({ ...one, betAmount: 0, lastAction: undefined })),
  })

/**
 * The inner call posts the small blind, the outer one the big blind and gives the turn to seat 0,
 * which leaves a pot of 150.
 */
const begin = (state: TableState): TableState => ({
  ...act(8, 'bb', 100, 0)(act(7, 'sb', 50)(state)),
  handId: 'recorded-1',
  phase: 'preflop',
})

/**
 * Serves both as the hands shown and as the winners. Three players put in 850 each and those who
 * folded left 450, which makes the main pot of 3000. Seats 0 and 6 then bet 1200 and 1950 each: a
 * side pot of 6300, or 3150 for either of them.
 */
const SHOWN: (Omit<ShownPlayer, 'name'> & { amount: number })[] = [
  {
    playerId: 'recorded-3',
    seatNumber: 3,
    holeCards: ['Qd', 'Qc'],
    amount: 3000,
    handName: 'Фулл-хаус',
    bestCards: ['Qd', 'Qc', 'Qs', '4d', '4c'],
  },
  {
    playerId: 'recorded-6',
    seatNumber: 6,
    holeCards: ['Ac', 'Kh'],
    amount: 3150,
    handName: 'Стрит',
    bestCards: ['Ac', 'Kh', 'Qs', 'Jh', 'Tc'],
  },
  {
    playerId: 'recorded-0',
    seatNumber: 0,
    holeCards: ['As', 'Kd'],
    amount: 3150,
    handName: 'Стрит',
    bestCards: ['As', 'Kd', 'Qs', 'Jh', 'Tc'],
  },
]

const showdown = (state: TableState): TableState => ({
  ...street('showdown', [], null)(state),
  showdownPlayers: SHOWN,
})

/**
 * The amounts must add up to the pot, here 9300, because it is set to 0 whatever is paid.
 */
const payOut = (state: TableState): TableState =>
  SHOWN.reduce<TableState>(
    (paid, { seatNumber, amount }) =>
      change(paid, seatNumber, ({ stack }) => ({ stack: stack + amount, isAllIn: false })),
    { ...state, pot: 0, winners: SHOWN },
  )

/**
 * Starting from the waiting table drops the board, the shown hands and the winners; only the
 * stacks are carried over. No blinds are posted yet, so pot and bets are 0.
 */
const next = (state: TableState): TableState => ({
  ...waiting,
  handId: 'recorded-2',
  phase: 'preflop',
  dealerSeat: 7,
  smallBlindSeat: 8,
  bigBlindSeat: 0,
  currentPlayerSeat: 1,
  players: waiting.players.map((one, seat) => ({ ...one, stack: state.players[seat]?.stack ?? 0 })),
})

const STEPS = [
  begin,
  act(0, 'raise', 300, 1),
  act(1, 'fold', undefined, 2),
  act(2, 'call', 300, 3),
  act(3, 'allin', 850, 4),
  act(4, 'fold', undefined, 5),
  act(5, 'fold', undefined, 6),
  act(6, 'call', 850, 7),
  act(7, 'fold', undefined, 8),
  act(8, 'fold', undefined, 0),
  act(0, 'call', 850, 2),
  act(2, 'fold'),
  street('flop', ['Qs', 'Jh', '4d'], 0),
  act(0, 'check', undefined, 6),
  act(6, 'bet', 1200, 0),
  act(0, 'call', 1200),
  street('turn', ['Tc'], 0),
  act(0, 'check', undefined, 6),
  act(6, 'check'),
  street('river', ['4c'], 0),
  act(0, 'bet', 1950, 6),
  act(6, 'allin', 1950),
  showdown,
  payOut,
  next,
]

const states = [waiting]
for (const step of STEPS) states.push(step(states.at(-1) ?? waiting))

/** Every state that the table went through, from the wait before the hand to the next deal. */
export const RECORDED_HAND: readonly TableState[] = states
