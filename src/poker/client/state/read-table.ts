import { type Halt, HIDDEN_CARD, type PlayerEntry, type Snapshot, type TablePhase } from '../../protocol.ts'
import {
  cards,
  type Fields,
  flag,
  isSource,
  listOf,
  moment,
  NEEDED,
  number,
  type Read,
  type Source,
  shape,
  text,
} from './reading.ts'

/** What a client knows before a message arrives. */
export interface Known {
  playerId: string | null
  tableState: Snapshot | null
}

const PHASES: readonly TablePhase[] = ['preflop', 'flop', 'turn', 'river', 'showdown']
export const phase: Read<TablePhase> = (value) => {
  const word = text(value)
    ?.toLowerCase()
    .replace(/[\s_-]/g, '')
  return word ? (PHASES.find((one) => one === word) ?? 'waiting') : undefined
}

/** How long a turn takes. */
export const CLOCK = {
  actionStartTime: [moment, null, 'actionStartedAt'],
  actionTimeTotal: [number, null],
  timeRemaining: [number, null, 'remaining'],
  isTimeBankPhase: [flag, false],
} as const

const HALT: Fields<Halt> = {
  reason: [text as Read<Halt['reason']>, NEEDED],
  until: [moment, null],
}

const TABLE: Fields<Omit<Snapshot, 'players'>> = {
  ...CLOCK,
  handId: [text, null, 'currentHandId'],
  phase: [phase, 'waiting'],
  pot: [number, 0],
  currentBet: [number, 0],
  currentPlayerSeat: [number, null],
  turn: [number, 0],
  communityCards: [cards, []],
  secondBoard: [cards, []],
  dealerSeat: [number, null, 'buttonSeat'],
  smallBlindSeat: [number, null, 'sbSeat'],
  bigBlindSeat: [number, null, 'bbSeat'],
  minRaise: [number, 0],
  smallBlind: [number, 10, 'sb'],
  bigBlind: [number, 20, 'bb'],
  ante: [number, 0, 'anteAmount'],
  playersNeeded: [number, 0],
  halt: [shape(HALT), null],
  actionTimer: [number, 15, 'actionTimeSeconds'],
  timeBankSeconds: [number, 30],
  myCards: [cards, []],
  mySeat: [number, null],
}

const PLAYER: Fields<Omit<PlayerEntry, 'status'>> = {
  playerId: [text, NEEDED, 'id'],
  name: [text, 'Player'],
  avatarUrl: [text, null, 'avatar'],
  seatNumber: [number, 0, 'seat'],
  stack: [number, 0],
  betAmount: [number, 0, 'currentBet', 'roundBet', 'streetBet'],
  totalBetInHand: [number, 0],
  // Some servers leave out cards that the client may not see.
  holeCards: [cards, [HIDDEN_CARD, HIDDEN_CARD], 'cards'],
  isFolded: [flag, false],
  isAllIn: [flag, false],
  timeBank: [number, 60, 'timeBankRemaining'],
  sitOutOrbits: [number, 0],
  waitForBB: [flag, false, 'waitForBb'],
}

const player: Read<PlayerEntry> = (entry) => {
  const told = shape(PLAYER)(entry)
  if (!told || !isSource(entry)) return undefined
  const isOut = flag(entry.isSittingOut) || flag(entry.isActive) === false || entry.status === 'sitting_out'
  return {
    ...told,
    totalBetInHand: Math.max(told.totalBetInHand, told.betAmount),
    status: entry.status === 'disconnected' ? 'disconnected' : isOut ? 'sitting_out' : 'active',
  }
}

/** The blinds' seats where the server doesn't name them: the next players after the button. */
function blindSeats(players: readonly PlayerEntry[], button: number) {
  const seats = players.map(({ seatNumber }) => seatNumber).sort((one, other) => one - other)
  const after = (seat: number) => seats.find((one) => one > seat) ?? seats[0] ?? seat
  const smallBlindSeat = seats.length > 2 ? after(button) : button
  return { smallBlindSeat, bigBlindSeat: after(smallBlindSeat) }
}

/** Shows the blinds as bets of those who pay them, where the server hasn't counted them yet. */
const withBlinds = ({ players, ...state }: Snapshot) =>
  players.map((one) => {
    const isSmall = one.seatNumber === state.smallBlindSeat
    if (one.isFolded || one.status !== 'active' || !(isSmall || one.seatNumber === state.bigBlindSeat))
      return one
    const betAmount = isSmall ? state.smallBlind : state.bigBlind
    return { ...one, betAmount, totalBetInHand: betAmount }
  })

const BY_BOARD: readonly TablePhase[] = ['preflop', 'preflop', 'preflop', 'flop', 'turn', 'river']

/** Reads a table's state, whichever names and forms the server uses for it. */
export function readTable(sent: Source, { playerId, tableState: held }: Known): Snapshot | undefined {
  const told = { ...(isSource(sent.config) && sent.config), ...sent }
  const table = shape(TABLE)(told)
  const players = listOf(player)(told.players) ?? []
  if (!table) return undefined
  const me = players.find((one) => one.playerId === playerId)
  const state: Snapshot = {
    ...table,
    players,
    minRaise: table.minRaise || 2 * table.bigBlind,
    mySeat: table.mySeat ?? me?.seatNumber ?? null,
    myCards: told.myCards ? table.myCards : (me?.holeCards.filter((card) => card !== HIDDEN_CARD) ?? []),
    ...(told.smallBlindSeat === undefined &&
      told.sbSeat === undefined &&
      blindSeats(players, table.dealerSeat ?? 0)),
  }
  const { pot, currentBet, communityCards, currentPlayerSeat } = state
  const isPlaying = pot > 0 || currentBet > 0 || communityCards.length > 0 || currentPlayerSeat !== null
  // A state without a hand's id belongs to the hand in play; an id of null says that there is no hand.
  if (isPlaying && told.handId === undefined && told.currentHandId === undefined) {
    state.handId = held?.handId ?? null
    if (state.phase === 'waiting') state.phase = BY_BOARD[communityCards.length] ?? 'river'
  }
  if (state.phase === 'preflop' && !players.some(({ totalBetInHand }) => totalBetInHand))
    state.players = withBlinds(state)
  return state
}
