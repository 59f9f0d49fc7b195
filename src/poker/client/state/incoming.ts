import { evaluateShowdown } from '../../cards/showdown.ts'
import {
  type ActionType,
  type HandResult,
  HIDDEN_CARD,
  type PlayerEntry,
  type ServerMessage,
  type ShownPlayer,
  type Snapshot,
  type TableSettings,
  type Winner,
} from '../../protocol.ts'
import { CLOCK, type Known, phase, readTable } from './read-table.ts'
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

// The one place where a frame becomes a message of the protocol, or is ignored. Other game servers use other names,
// wrap their messages, or leave out what the client knows already.

/** What a message of this type holds. */
type Told<Type, Message = ServerMessage> = Message extends { type: infer Types }
  ? Type extends Types
    ? Omit<Message, 'type'>
    : never
  : never

/** Members that may stand in the message itself; there they count more than in the table's state. */
const BESIDE = ['phase', 'communityCards', 'currentPlayerSeat', ...Object.keys(CLOCK)]

const NEWS: Record<string, Partial<PlayerEntry>> = {
  player_sitting_out: { status: 'sitting_out' },
  player_sitting_in: { status: 'active' },
  player_disconnected: { status: 'disconnected' },
  player_reconnected: { status: 'active' },
}

const tableIn = (told: Source) => [told.state, told.players && told].find(isSource)

/** The table after a message: the one that it contains, or else the last one with what the message changes. */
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

/** Adds the name of a shown hand and the cards that make it, where the server hasn't sent them. */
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
