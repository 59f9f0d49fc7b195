import { evaluateShowdown } from '../../cards/showdown.ts'
import {
  type ActionType,
  type Halt,
  type HandResult,
  HIDDEN_CARD,
  type PlayerEntry,
  type ServerMessage,
  type ShownPlayer,
  type Snapshot,
  type TablePhase,
  type TableSettings,
  type Winner,
} from '../../protocol.ts'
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
  toCamelCase,
} from './reading.ts'

// The one place where a frame becomes a message of the protocol, or is passed over. Servers of another make call the
// same things otherwise, pack what they say, or leave out what is known already.

interface Known {
  playerId: string | null
  tableState: Snapshot | null
}

/** What a message of this type holds. */
export type Told<Type, Message = ServerMessage> = Message extends { type: infer Types }
  ? Type extends Types
    ? Omit<Message, 'type'>
    : never
  : never

const PHASES: readonly TablePhase[] = ['preflop', 'flop', 'turn', 'river', 'showdown']
const phase: Read<TablePhase> = (value) => {
  const word = text(value)
    ?.toLowerCase()
    .replace(/[\s_-]/g, '')
  return word ? (PHASES.find((one) => one === word) ?? 'waiting') : undefined
}

const CLOCK = {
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
  // Some don't speak of cards that nobody may see.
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

/** Who pays the blinds where nobody says so: the next ones after the button. */
function blindSeats(players: readonly PlayerEntry[], button: number) {
  const seats = players.map(({ seatNumber }) => seatNumber).sort((one, other) => one - other)
  const after = (seat: number) => seats.find((one) => one > seat) ?? seats[0] ?? seat
  const smallBlindSeat = seats.length > 2 ? after(button) : button
  return { smallBlindSeat, bigBlindSeat: after(smallBlindSeat) }
}

/** Blinds lie before those who pay them, though nobody has counted them as bets yet. */
const withBlinds = ({ players, ...state }: Snapshot) =>
  players.map((one) => {
    const isSmall = one.seatNumber === state.smallBlindSeat
    if (one.isFolded || one.status !== 'active' || !(isSmall || one.seatNumber === state.bigBlindSeat))
      return one
    const betAmount = isSmall ? state.smallBlind : state.bigBlind
    return { ...one, betAmount, totalBetInHand: betAmount }
  })

const BY_BOARD: readonly TablePhase[] = ['preflop', 'preflop', 'preflop', 'flop', 'turn', 'river']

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
  // Whoever leaves out which hand it is speaks of the one in play; whoever says that there is none means it.
  if (isPlaying && told.handId === undefined && told.currentHandId === undefined) {
    state.handId = held?.handId ?? null
    if (state.phase === 'waiting') state.phase = BY_BOARD[communityCards.length] ?? 'river'
  }
  if (state.phase === 'preflop' && !players.some(({ totalBetInHand }) => totalBetInHand))
    state.players = withBlinds(state)
  return state
}

/** What may stand beside the table, and then counts more. */
const BESIDE = ['phase', 'communityCards', 'currentPlayerSeat', ...Object.keys(CLOCK)]

const NEWS: Record<string, Partial<PlayerEntry>> = {
  player_sitting_out: { status: 'sitting_out' },
  player_sitting_in: { status: 'active' },
  player_disconnected: { status: 'disconnected' },
  player_reconnected: { status: 'active' },
}

const tableIn = (told: Source) => [told.state, told.players && told].find(isSource)

/** The table after a message; as it was, but for what has been said of it, where the message doesn't hold it. */
function tableAfter(type: string, told: Source, known: Known): Snapshot | undefined {
  const beside = Object.fromEntries(
    BESIDE.flatMap((name) => (told[name] === undefined ? [] : [[name, told[name]]])),
  )
  const sent = tableIn(told)
  if (sent) return readTable({ ...sent, ...beside }, known)
  const { tableState: held } = known
  if (!held) return undefined
  const players = held.players.flatMap((one) => {
    if (one.playerId !== told.playerId) return one
    if (type === 'player_eliminated') return []
    return { ...one, ...NEWS[type], stack: number(told.newStack) ?? one.stack }
  })
  return readTable({ ...held, players, timeRemaining: null, ...beside }, known)
}

const HAND = { handName: [text, undefined, 'handRank'], bestCards: [cards, undefined] } as const

const WINNER: Fields<Winner> = {
  playerId: [text, NEEDED, 'id'],
  playerName: [text, '', 'name'],
  seatNumber: [number, 0],
  amount: [number, 0, 'wonAmount'],
  ...HAND,
}

const SHOWN: Fields<ShownPlayer> = {
  playerId: [text, NEEDED, 'id'],
  name: [text, 'Player', 'playerName'],
  seatNumber: [number, 0],
  holeCards: [(value) => (cards(value)?.[1] ? cards(value) : undefined), NEEDED, 'cards'],
  ...HAND,
}

const RESULT: Fields<HandResult> = {
  winners: [listOf(shape(WINNER)), [], 'winner'],
  showdownPlayers: [listOf(shape(SHOWN)), []],
  communityCards: [cards, []],
  reason: [(value) => (value === 'all_folded' || value === 'fold' ? 'all_folded' : undefined), null],
  showdown: [flag, false, 'isShowdown'],
  pot: [number, 0],
}

/** What somebody has shown is named, and the cards that make it, where the server leaves that to us. */
const nameHand = <T extends ShownPlayer>(shown: T, board: readonly string[]): T => {
  const hand = shown.bestCards ? null : evaluateShowdown(shown.holeCards, board, shown.holeCards.length === 4)
  return hand ? { ...shown, handName: hand.handNameRu, bestCards: hand.bestFiveCards } : shown
}

function completeHand({ data, state }: Told<'hand_complete'>, sent: unknown): Told<'hand_complete'> {
  const { winners, communityCards, showdown, showdownPlayers } = data
  const isOpen = ({ isFolded, holeCards }: PlayerEntry) => !isFolded && !holeCards.includes(HIDDEN_CARD)
  const shown = showdown && !showdownPlayers.length ? state.players.filter(isOpen) : showdownPlayers
  const pay = (one: PlayerEntry): PlayerEntry => {
    const won = winners.findLast(({ playerId }) => playerId === one.playerId)?.amount ?? 0
    return { ...one, stack: one.stack + won, betAmount: 0, totalBetInHand: 0 }
  }
  const paid = { pot: 0, currentBet: 0, currentPlayerSeat: null, players: state.players.map(pay) }
  return {
    data: { ...data, showdownPlayers: shown.map((one) => nameHand(one, communityCards)) },
    state: sent ? state : { ...state, ...paid },
  }
}

const state = [(value: unknown) => value as Snapshot | undefined, NEEDED] as const
const question: Fields<Told<'bomb_pot_proposal'>> = {
  players: [listOf(text), []],
  timeoutSeconds: [number, 10],
}
const breakEvent: Read<Told<'tournament_break'>['event']> = (value) =>
  value === 'break_starting' || value === 'break_started' ? value : 'break_ended'

/** What a player's screen takes of each message; all others are nothing to it. */
const MESSAGES = {
  table_state: { state },
  hand_started: { state },
  cards_dealt: { cards: [cards, NEEDED, 'holeCards', 'myCards'], seatNumber: [number, NEEDED] },
  bets_collected: {},
  phase_change: { preDealDelay: [number, 0], dealDelay: [number, 0], state },
  player_action: {
    playerId: [text, NEEDED],
    actionType: [text as Read<ActionType>, NEEDED, 'action'],
    amount: [number, 0],
    state,
  },
  turn_changed: {
    ...CLOCK,
    currentPlayerSeat: [number, NEEDED],
    phase: [phase, NEEDED],
    turn: [number, 0],
    minRaise: [number, 0],
  },
  time_bank_activated: {
    seat: [number, NEEDED],
    actionStartTime: [moment, NEEDED],
    actionTimeTotal: [number, NEEDED, 'timeUsed'],
  },
  all_in_showdown: { players: [listOf(shape({ ...SHOWN, isAllIn: [flag, true] })), []], pot: [number, 0] },
  community_cards: { cards: [cards, NEEDED], pot: [number, 0] },
  run_it_twice_boards: { boards: [listOf(cards), NEEDED] },
  hand_complete: { data: [shape(RESULT), NEEDED], state },
  left_table: {},
  chat: { playerId: [text, ''], playerName: [text, ''], message: [text, NEEDED] },
  notice: { text: [text, NEEDED] },
  error: { error: [text, 'Не удалось восстановить сессию', 'message'] },
  settings_updated: {
    settings: [(value) => (isSource(value) ? (value as Partial<TableSettings>) : undefined), NEEDED],
  },
  straddle_posted: { playerName: [text, ''], amount: [number, 0], isMississippi: [flag, false] },
  bomb_pot_proposal: question,
  bomb_pot_confirmed: {},
  bomb_pot_declined: {},
  bomb_pot_triggered: { multiplier: [number, 2], isDoubleBoard: [flag, false] },
  run_it_twice_proposal: question,
  run_it_twice_confirmed: {},
  run_it_twice_declined: {},
  tournament_break: {
    event: [breakEvent, NEEDED],
    tournamentName: [text, ''],
    durationMinutes: [number, 0],
    durationSeconds: [number, 0],
  },
} as const satisfies { [Type in ServerMessage['type']]?: Partial<Fields<Told<Type>>> }

type Type = keyof typeof MESSAGES
export type Heard<One extends Type = Type> = {
  [Each in One]: { type: Each } & Pick<Told<Each>, keyof (typeof MESSAGES)[Each] & keyof Told<Each>>
}[One]

/** Other names for the same; and news of which only the table counts that comes with them. */
const ALIASES: Record<string, Type> = {
  subscribed: 'table_state',
  state: 'table_state',
  state_update: 'table_state',
  joined_table: 'table_state',
  reconnect_success: 'table_state',
  player_joined: 'table_state',
  player_left: 'table_state',
  playerLeft: 'table_state',
  player_sitting_out: 'table_state',
  player_sitting_in: 'table_state',
  player_disconnected: 'table_state',
  player_reconnected: 'table_state',
  player_eliminated: 'table_state',
  chips_added: 'table_state',
  timeout: 'table_state',
  time_bank_used: 'table_state',
  handStarted: 'hand_started',
  cardsDealt: 'cards_dealt',
  deal: 'cards_dealt',
  phaseChange: 'phase_change',
  action: 'player_action',
  showdown_reveal: 'all_in_showdown',
  handComplete: 'hand_complete',
  hand_end: 'hand_complete',
  handEnd: 'hand_complete',
  reconnect_failed: 'error',
  table_settings_changed: 'settings_updated',
}

const PACKETS = ['data', 'result', 'showdownResult', 'handResult']
/** All members side by side, however deep they were packed. */
const unpack = (message: Source): Source =>
  Object.assign(
    {},
    message,
    ...PACKETS.map((name) => message[name])
      .filter(isSource)
      .map(unpack),
  )

export function readMessage(frame: unknown, known: Known): Heard | undefined {
  const message = toCamelCase(frame)
  if (!isSource(message)) return undefined
  const name = String(message.type)
  const type = (ALIASES[name] ?? name) as Type
  if (!Object.hasOwn(MESSAGES, type)) return undefined
  const told = unpack(message)
  const held = known.tableState
  const state = 'state' in MESSAGES[type] ? tableAfter(name, told, known) : undefined
  // What is left out is as it was.
  const source = { ...held, timeRemaining: null, isTimeBankPhase: false, ...told, data: told, state }
  const members = shape<object>(MESSAGES[type])(source)
  // A hand begins once, however often it is said.
  if (!members || (type === 'hand_started' && held?.handId && state?.handId === held.handId)) return undefined
  if (type === 'hand_complete') return { type, ...completeHand(members as Told<typeof type>, tableIn(told)) }
  return { type, ...members } as Heard
}
