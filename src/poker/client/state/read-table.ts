import {
  type Halt,
  HIDDEN_CARD,
  type PlayerEntry,
  type Snapshot,
  type TablePhase,
  type TableSettings,
} from '../../protocol.ts'
import {
  cards,
  type Fields,
  flag,
  isSource,
  listOf,
  membersOf,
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
  changedSettings?: Partial<TableSettings> | null
}

const PHASES: readonly TablePhase[] = ['preflop', 'flop', 'turn', 'river', 'showdown']
const phase: Read<TablePhase> = (value) => {
  const word = text(value)
    ?.toLowerCase()
    .replace(/[\s_-]/g, '')
  return word ? (PHASES.find((one) => one === word) ?? 'waiting') : undefined
}

const HALT: Fields<Halt> = {
  reason: [text as Read<Halt['reason']>, NEEDED],
  until: [moment, null],
}

export const TABLE: Fields<Omit<Snapshot, 'players'>> = {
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
  timeBankInitial: [number, 60],
  actionStartTime: [moment, null, 'actionStartedAt'],
  actionTimeTotal: [number, null],
  timeRemaining: [number, null, 'remaining'],
  isTimeBankPhase: [flag, false],
  myCards: [cards, []],
  mySeat: [number, null],
}

const { smallBlind, bigBlind, ante, actionTimer, timeBankSeconds, dealerSeat } = TABLE
/** What some servers say once, and not in each state. */
const KEPT = { smallBlind, bigBlind, ante, actionTimer, timeBankSeconds, dealerSeat }

const PLAYER: Fields<Omit<PlayerEntry, 'status' | 'isBot'>> = {
  playerId: [text, NEEDED, 'id'],
  name: [text, 'Player'],
  avatarUrl: [text, null, 'avatar'],
  seatNumber: [number, 0, 'seat'],
  stack: [number, 0],
  betAmount: [number, 0, 'currentBet', 'roundBet', 'streetBet'],
  totalBetInHand: [number, 0],
  holeCards: [cards, [], 'cards'],
  isFolded: [flag, false],
  isAllIn: [flag, false],
  timeBank: [number, 60, 'timeBankRemaining'],
  sitOutOrbits: [number, 0],
  waitForBB: [flag, false, 'waitForBb'],
}

const player: Read<PlayerEntry> = (entry) => {
  const told = shape(PLAYER)(entry)
  if (!told || !isSource(entry)) return undefined
  const isOut = flag(entry.isSittingOut) || entry.status === 'sitting_out'
  return {
    ...told,
    isFolded: told.isFolded || entry.status === 'folded',
    totalBetInHand: Math.max(told.totalBetInHand, told.betAmount),
    isBot: flag(entry.isBot) ?? /bot/i.test(told.name),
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

const isSameHand = (state: Snapshot, held: Snapshot | null) =>
  held !== null && held.handId !== null && held.handId === state.handId

const isHidden = ({ holeCards }: Pick<PlayerEntry, 'holeCards'>) =>
  !holeCards.length || holeCards.includes(HIDDEN_CARD)

/**
 * Some servers leave out the cards that the client may not see, and say only once what he may. Whoever is in a hand has
 * two, and keeps those that he has shown.
 */
function withCards(state: Snapshot, held: Snapshot | null): PlayerEntry[] {
  const { players, mySeat, phase } = state
  if (phase === 'waiting') return players
  const areLeftOut = players.every((one) => one.seatNumber === mySeat || !one.holeCards.length)
  return players.map((one) => {
    if (!isHidden(one) || one.isFolded) return one
    if (one.seatNumber === mySeat && state.myCards.length) return { ...one, holeCards: state.myCards }
    const isDealt = isSameHand(state, held) && held?.phase !== 'waiting'
    const before = isDealt && held?.players.find(({ playerId }) => playerId === one.playerId)
    if (before) return before.holeCards.length ? { ...one, holeCards: before.holeCards } : one
    const isDealtIn = one.status !== 'sitting_out' && one.stack + one.totalBetInHand > 0
    return areLeftOut && isDealtIn && phase !== 'showdown'
      ? { ...one, holeCards: [HIDDEN_CARD, HIDDEN_CARD] }
      : one
  })
}

/** Shows the blinds as bets of those who pay them, where the server hasn't counted them. */
const withBlinds = ({ players, ...state }: Snapshot) =>
  players.map((one) => {
    const isSmall = one.seatNumber === state.smallBlindSeat
    if (one.isFolded || one.status !== 'active' || !(isSmall || one.seatNumber === state.bigBlindSeat))
      return one
    if (one.totalBetInHand || !one.holeCards.length) return one
    const betAmount = isSmall ? state.smallBlind : state.bigBlind
    return { ...one, betAmount, totalBetInHand: betAmount }
  })

const BY_BOARD: readonly TablePhase[] = ['preflop', 'preflop', 'preflop', 'flop', 'turn', 'river']

const UNNAMED = 'unnamed hand '
/** An id for a hand that the server gives none. */
export const nameHand = (turn: number) => `${UNNAMED}${turn}`
export const isUnnamed = (handId: string | null) => handId?.startsWith(UNNAMED) ?? false

/** Another number for each turn, where the server doesn't give them any. */
function numberTurn({ currentPlayerSeat: seat, phase }: Snapshot, before: Snapshot | null): number {
  const isSame = seat === null || (seat === before?.currentPlayerSeat && phase === before.phase)
  return (before?.turn ?? 0) + (isSame ? 0 : 1)
}

/** Adds what follows from what a server has said, wherever it leaves that to us. */
function complete(state: Snapshot, held: Snapshot | null): Snapshot {
  // Cards that lie open stay so while the rest of the board is dealt.
  if (isSameHand(state, held) && held?.phase === 'showdown' && state.phase !== 'waiting')
    state.phase = 'showdown'
  state.players = withCards(state, held)
  if (state.phase === 'preflop') state.players = withBlinds(state)
  return state
}

/** Reads a table's state, whichever names and forms the server uses for it. */
export function readTable(sent: Source, { playerId, tableState: held }: Known): Snapshot | undefined {
  const told = { ...(isSource(sent.config) && sent.config), ...sent }
  // Without its players it tells only what has changed.
  const before = told.players ? held && membersOf(KEPT)({ ...held }) : held
  const table = shape(TABLE)({ ...before, timeRemaining: null, ...membersOf(TABLE)(told) })
  if (!table) return undefined
  // What he has saved up who has to act: some servers say it of the table.
  const timeBank = number(told.currentPlayerTimeBank) ?? number(told.currentPlayerTimebank)
  const players = (listOf(player)(told.players) ?? held?.players ?? []).map((one) =>
    timeBank && one.seatNumber === table.currentPlayerSeat ? { ...one, timeBank } : one,
  )
  const me = players.find((one) => one.playerId === playerId)
  const state: Snapshot = {
    ...table,
    players,
    minRaise: table.minRaise || 2 * table.bigBlind,
    mySeat: table.mySeat ?? me?.seatNumber ?? null,
    ...(told.players !== undefined &&
      told.smallBlindSeat === undefined &&
      told.sbSeat === undefined &&
      blindSeats(players, table.dealerSeat ?? 0)),
  }
  const { pot, currentBet, communityCards, currentPlayerSeat } = state
  const hasStakes = pot > 0 || currentBet > 0 || communityCards.length > 0 || currentPlayerSeat !== null
  const isPlaying = hasStakes || state.phase !== 'waiting'
  // A state without a hand's id belongs to the hand in play; an id of null says that there is no hand.
  if (isPlaying && told.handId === undefined && told.currentHandId === undefined)
    state.handId = held?.handId ?? nameHand(held?.turn ?? 0)
  if (isPlaying && state.phase === 'waiting' && told.handId !== null)
    state.phase = BY_BOARD[communityCards.length] ?? 'river'
  if (!told.myCards) {
    const isKnown = me && !isHidden(me)
    state.myCards = isKnown ? me.holeCards : isSameHand(state, held) ? (held?.myCards ?? []) : []
  }
  if (told.playersNeeded === undefined) {
    const ready = players.filter(({ status, stack }) => status === 'active' && stack > 0)
    state.playersNeeded = Math.max(0, 2 - ready.length)
  }
  if (told.turn === undefined) state.turn = numberTurn(state, held)
  return complete(state, held)
}

export const collectBets = ({ players, ...table }: Snapshot) => ({
  ...table,
  currentBet: 0,
  players: players.map((one) => ({ ...one, betAmount: 0 })),
})

/** The table after a message that doesn't contain it. */
export function changeTable(table: Snapshot, told: Source, { tableState: held }: Known): Snapshot {
  const players = listOf(player)(told.players) ?? table.players
  const changed = { ...table, ...membersOf(TABLE)(told), players }
  const isNextStreet = changed.phase !== table.phase && !['waiting', 'preflop'].includes(changed.phase)
  const state = isNextStreet ? collectBets(changed) : changed
  if (told.turn === undefined) state.turn = numberTurn(state, table)
  return complete(state, held)
}
