/*
 * Reads a server's frame into a message of the protocol, along with the table as it stands
 * afterwards. readMessage settles the name through ALIASES and flattens the packets with unpack;
 * followMessage then works out the table before and after, from a sent state, from CHANGES or from
 * both. The end of a hand is completed from these two tables in readResult. Last, MESSAGES picks
 * the members and turns the message down if a needed one is missing. Nothing is remembered between
 * calls: the caller passes what is known each time.
 */
import { sum } from '@/core/sum.ts'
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
import { changeTable, collectBets, type Known, nameHand, readTable, TABLE } from './read-table.ts'
import {
  cards,
  type Fields,
  flag,
  isSource,
  listOf,
  membersOf,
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

/**
 * Asks for a second card, so a single one reads as undefined and, being needed in SHOWN, drops the
 * whole entry.
 */
const twoCards: Read<string[]> = (value) => (cards(value)?.[1] ? cards(value) : undefined)

/**
 * Both stay undefined where they weren't sent; readHand looks for missing bestCards to know that
 * it has to work them out.
 */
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
  holeCards: [twoCards, NEEDED, 'cards'],
  ...HAND,
}

/**
 * The flag may still be raw, such as 1 or text, since shownPlayer passes members straight from a
 * message; at a table it is already a boolean.
 */
const isOpen = ({ isFolded, holeCards }: Pick<PlayerEntry, 'holeCards'> & { isFolded?: unknown }) =>
  !flag(isFolded) && holeCards.length > 1 && !holeCards.includes(HIDDEN_CARD)

/**
 * SHOWN has no isFolded, so the raw entry is spread underneath for isOpen to see it, with the
 * cards that were read on top.
 */
const shownPlayer: Read<ShownPlayer> = (value) => {
  const shown = shape(SHOWN)(value)
  return shown && isOpen({ ...(value as object), ...shown }) ? shown : undefined
}

/**
 * 'marked' isn't sent by a server: readResult puts the winners there that it finds among the
 * players of a state. It comes last, so winners named by the message count first.
 */
const RESULT: Fields<HandResult> = {
  winners: [listOf(shape(WINNER)), [], 'winner', 'marked'],
  showdownPlayers: [listOf(shownPlayer), []],
  communityCards: [cards, []],
  secondBoard: [cards, undefined],
  reason: [(value) => (value === 'all_folded' || value === 'fold' ? 'all_folded' : undefined), null],
  showdown: [flag, false, 'isShowdown'],
  pot: [number, 0],
}

/**
 * 'waiting' counts as over too, so a start that follows it begins another hand.
 */
const isOver = ({ phase }: Snapshot) => phase === 'waiting' || phase === 'showdown'

/** What a message says of the table, beside a state that it may contain: all that is left out stays as it was. */
type Change = (table: Snapshot, told: Source) => Source

/**
 * Where the id matches nobody, the players stay as they were.
 */
const ofPlayer =
  (change: (told: Source) => Source): Change =>
  ({ players }, told) => ({
    players: players.map((one) => (one.playerId === told.playerId ? { ...one, ...change(told) } : one)),
  })

const openCards: Change = ({ players, pot }, told) => {
  // Takes a list of players or a single one whose members lie in the message itself; flat makes
  // one list of both.
  const shown = [told.players ?? told].flat().filter(isSource)
  return {
    phase: 'showdown',
    pot: told.pot || pot,
    players: players.map((one) => {
      const open = shown.find(({ playerId, id }) => (playerId ?? id) === one.playerId)
      // Without two readable cards the player is left as he was, so cards already open aren't
      // lost.
      const holeCards = twoCards(open?.holeCards ?? open?.cards)
      return holeCards ? { ...one, holeCards, isAllIn: open?.isAllIn ?? one.isAllIn } : one
    }),
  }
}

/**
 * Used at the start of a hand and at its end. Stack and status aren't among them, so somebody
 * sitting out stays so.
 */
const NO_CARDS = {
  holeCards: [],
  betAmount: 0,
  totalBetInHand: 0,
  isFolded: false,
  isAllIn: false,
} satisfies Partial<PlayerEntry>

/**
 * Laid under what a new turn brings, so that the last player's time bank doesn't run on where the
 * message says nothing of time.
 */
const NO_CLOCK = { actionTimeTotal: null, timeRemaining: null, isTimeBankPhase: false }

/**
 * Looked up by the name after ALIASES. The outcome is still raw and goes through changeTable. A
 * name that stands here but not in MESSAGES reaches the screen as a plain table_state.
 */
const CHANGES: Record<string, Change> = {
  table_state: () => ({}),
  player_sitting_out: ofPlayer(() => ({ status: 'sitting_out' })),
  player_sitting_in: ofPlayer(() => ({ status: 'active' })),
  player_disconnected: ofPlayer(() => ({ status: 'disconnected' })),
  player_reconnected: ofPlayer(() => ({ status: 'active' })),
  // A state in the message already shows the new hand. Without one, the id is the sent one, the
  // held one or one made from the turn. followMessage has emptied the held id and raised the turn
  // if the last hand was over; during a hand the held id stays, and readMessage then drops the
  // repeat.
  hand_started({ players, turn, handId: held }, { state, handId = held ?? nameHand(turn) }) {
    if (state) return {}
    const cleared = players.map((one) => ({ ...one, ...NO_CARDS }))
    return { handId, phase: 'waiting', communityCards: [], myCards: [], players: cleared }
  },
  player_eliminated: ({ players }, told) => ({
    players: players.filter(({ playerId }) => playerId !== told.playerId),
  }),
  chips_added: ofPlayer(({ newStack: stack }) => (stack === undefined ? {} : { stack })),
  cards_dealt: (_, { cards, holeCards, myCards, seatNumber }) => ({
    myCards: cards ?? holeCards ?? myCards,
    mySeat: seatNumber,
  }),
  bets_collected: collectBets,
  phase_change: (_, told) => membersOf(TABLE)(told),
  // Here 'cards' means the board, while in cards_dealt it means the own hand, so it is renamed
  // before the table reads it.
  community_cards: (_, { cards: communityCards, phase, pot }) => ({ communityCards, phase, pot }),
  turn_changed: (_, told) => ({ ...NO_CLOCK, ...membersOf(TABLE)(told) }),
  time_bank_activated({ currentPlayerSeat, players, timeBankSeconds }, told) {
    const { seat, playerId, actionTimeTotal, timeUsed, actionStartTime } = told
    const acting = players.find(({ seatNumber }) => seatNumber === currentPlayerSeat)
    // A message about somebody who isn't acting changes nothing, so a late one can't restart the
    // next player's clock.
    if (!acting || (number(seat) !== acting.seatNumber && playerId !== acting.playerId)) return {}
    // A time of 0 counts as not sent: 0 and 0 with a time bank of 30 give 30.
    const seconds = actionTimeTotal || timeUsed || timeBankSeconds
    return { isTimeBankPhase: true, actionStartTime, actionTimeTotal: seconds, timeRemaining: seconds }
  },
  all_in_showdown: openCards,
  showdown_reveal: openCards,
  showdown_start: () => ({ phase: 'showdown' }),
  // Helps where the sent state still shows the hand in play. Without a state nothing is changed
  // here, as readMessage clears the table itself.
  hand_complete: (table, { state }) => (state && !isOver(table) ? { phase: 'showdown' } : {}),
  // A hand is played to its end with the blinds that it began with.
  settings_updated: ({ phase }, { settings }) =>
    phase === 'waiting' && isSource(settings) ? membersOf(TABLE)(settings) : {},
}

/**
 * Without wonAmount, Number gives NaN, which isn't above 0, so such a player needs the flag.
 */
const winning: Read<Source> = (one) =>
  isSource(one) && (flag(one.isWinner) || Number(one.wonAmount) > 0) ? one : undefined

/** How a hand ends. What the message leaves out is seen at the table: as it is now, or as it was before. */
function readResult(told: Source, tables: readonly Snapshot[]): HandResult {
  const marked = isSource(told.state) && listOf(winning)(told.state.players)
  const result = shape(RESULT)({ ...told, marked }) as HandResult
  const { reason, winners, pot } = result
  // The message's own board counts first, then the table after it, then the one before. The last
  // is needed where the new state has already been cleared.
  const boards = [result.communityCards, ...tables.map((table) => table.communityCards)]
  const communityCards = boards.find(({ length }) => length) ?? []
  // The order decides which entry is kept when a player occurs twice: the message's own, then
  // those of the tables, then winners sent with their cards.
  const shown = [result.showdownPlayers, ...tables.map(({ players }) => players.filter(isOpen))]
    .concat(listOf(shownPlayer)(told.winners ?? told.winner) ?? [])
    .flat()
    .filter(({ playerId }, at, all) => all.findIndex((one) => one.playerId === playerId) === at)
  // Shares the pot only if no winner has an amount: 100 among three gives 33 each, rounded down.
  // Without winners the division has no meaning, but nobody is there to receive its outcome.
  const share = winners.some(({ amount }) => amount) ? 0 : Math.floor(pot / winners.length)
  return {
    ...result,
    communityCards,
    secondBoard: tables.map(({ secondBoard }) => secondBoard).find(({ length }) => length),
    winners: winners.map((one) => ({ ...one, amount: one.amount || share })),
    showdown: !reason && (result.showdown || tables[0]?.phase === 'showdown'),
    // One's own cards alone are no showdown.
    showdownPlayers: (reason || shown.length < 2 ? result.showdownPlayers : shown).map((one) =>
      readHand(one, communityCards),
    ),
  }
}

/** Adds the name of a shown hand and the cards that make it, where the server hasn't sent them. */
function readHand({ playerId, name, seatNumber, holeCards, ...hand }: ShownPlayer, board: readonly string[]) {
  // Cards that the server sent are kept with its name for them. Otherwise name and cards both come
  // from the evaluation, so they fit each other; if that yields nothing, a name that was sent
  // remains.
  const own = hand.bestCards ? null : evaluateShowdown(holeCards, board, holeCards.length === 4)
  const named = own ? { handName: own.handNameRu, bestCards: own.bestFiveCards } : hand
  return { playerId, name, seatNumber, holeCards, handName: named.handName, bestCards: named.bestCards }
}

/** The table after a hand, where the server tells of it only with the next one: the winners have their shares. */
function clearTable(table: Snapshot, winners: readonly Winner[]): Snapshot {
  // Meant for a table that the server didn't send: the stacks are still those from before the
  // payout, so a stack of 500 that won 90 becomes 590.
  const players = table.players.map((one) => {
    const won = winners.findLast(({ playerId }) => playerId === one.playerId)?.amount ?? 0
    return { ...one, ...NO_CARDS, stack: one.stack + won }
  })
  const cards = { communityCards: [], secondBoard: [], myCards: [] }
  const stakes = { pot: 0, currentBet: 0, currentPlayerSeat: null }
  // 'waiting' lets the next hand_started count as a new hand, and the null id keeps it from being
  // taken for a repeat.
  return { ...table, ...cards, ...stakes, handId: null, phase: 'waiting', players }
}

/** The table after the message, whether that contains it or not. */
const state = [(value: unknown) => (value as Snapshot | null) ?? undefined, NEEDED] as const
/**
 * Only passes on what readResult has already put into shape.
 */
const result = [(value: unknown) => value as HandResult | undefined, NEEDED] as const
const question: Fields<Told<'bomb_pot_proposal'>> = {
  players: [listOf(text), []],
  timeoutSeconds: [number, 10],
}
/**
 * An unknown word counts as the end of the break, so the screen isn't left waiting on it.
 */
const breakEvent: Read<Told<'tournament_break'>['event']> = (value) =>
  value === 'break_starting' || value === 'break_started' ? value : 'break_ended'

/** What a player's screen takes of each message, beside the table; all others are nothing to it. */
const MESSAGES = {
  table_state: { state },
  hand_started: { state },
  phase_change: { preDealDelay: [number, 0], dealDelay: [number, 0], state },
  player_action: {
    playerId: [text, NEEDED],
    actionType: [text as Read<ActionType>, NEEDED, 'action'],
    amount: [number, 0],
    state,
  },
  turn_changed: { currentPlayerSeat: [number, NEEDED], state },
  all_in_showdown: { state },
  run_it_twice_boards: { boards: [listOf(cards), NEEDED] },
  showdown: { data: result, shownMs: [number, 2000] },
  hand_complete: { data: result, state },
  left_table: {},
  player_eliminated: { playerId: [text, ''], state },
  chat: { playerId: [text, ''], playerName: [text, ''], message: [text, NEEDED] },
  notice: { text: [text, NEEDED] },
  error: {
    error: [text, 'Не удалось восстановить сессию', 'message'],
    unsaid: [text, undefined],
  },
  settings_updated: {
    settings: [(value) => (isSource(value) ? (value as Partial<TableSettings>) : undefined), NEEDED],
    state,
  },
  straddle_posted: { playerName: [text, ''], amount: [number, 0], isMississippi: [flag, false] },
  bomb_pot_proposal: question,
  bomb_pot_confirmed: {},
  bomb_pot_declined: {},
  bomb_pot_triggered: { multiplier: [number, 2], isDoubleBoard: [flag, false] },
  run_it_twice_proposal: question,
  run_it_twice_confirmed: {},
  run_it_twice_declined: {},
  rebuy_available: { playerId: [text, NEEDED], timeoutSeconds: [number, 30] },
  tournament_break: {
    event: [breakEvent, NEEDED],
    tournamentName: [text, ''],
    durationMinutes: [number, 0],
    durationSeconds: [number, 0],
  },
  // Without a player everybody is meant.
  player_moved: { playerId: [text, ''], newTableId: [text, NEEDED] },
} as const satisfies {
  [Type in ServerMessage['type']]?: Partial<Fields<Told<Type>>> & { state?: typeof state }
}

type Type = keyof typeof MESSAGES
/**
 * A union with one member per type, so checking type narrows the rest. Names that the protocol's
 * message doesn't have, such as a state beside it, are typed as Snapshot.
 */
export type Heard<One extends Type = Type> = {
  [Each in One]: { type: Each } & {
    [Name in keyof (typeof MESSAGES)[Each]]: Name extends keyof Told<Each> ? Told<Each>[Name] : Snapshot
  }
}[One]

/** Other names for the same. */
const ALIASES: Record<string, string> = {
  subscribed: 'table_state',
  state: 'table_state',
  state_update: 'table_state',
  joined_table: 'table_state',
  reconnect_success: 'table_state',
  player_joined: 'table_state',
  player_left: 'table_state',
  playerLeft: 'table_state',
  timeout: 'table_state',
  time_bank_used: 'table_state',
  handStarted: 'hand_started',
  cardsDealt: 'cards_dealt',
  deal: 'cards_dealt',
  phaseChange: 'phase_change',
  action: 'player_action',
  handComplete: 'hand_complete',
  hand_end: 'hand_complete',
  handEnd: 'hand_complete',
  winner_announcement: 'showdown',
  reconnect_failed: 'error',
  table_settings_changed: 'settings_updated',
  player_moved_to_other_table: 'player_moved',
  table_closed: 'player_moved',
  table_disbanded: 'player_moved',
}

/** How long an announced winner is looked at, in three steps. */
const ANNOUNCED: Fields<Record<string, number>> = {
  potSlideDelay: [number, 600],
  highlightDuration: [number, 2500],
  celebrationDuration: [number, 2000],
}

const RESULTS = ['handResult', 'showdownResult', 'result']
/** All members side by side, however deep they were packed: the inner ones count more, those of a result less. */
function unpack(message: Source): Source {
  const data = isSource(message.data) ? message.data : {}
  const results = [message, data].flatMap((packet) => RESULTS.map((name) => packet[name])).filter(isSource)
  // Later packets overwrite earlier ones. With a pot of 10 in the message, 90 in a result and none
  // in data, 90 is left; a pot in data would replace both.
  return Object.assign({}, message, ...results, data)
}

/** The table before a message and after it, whether that contains the table or only what has changed. */
function followMessage(name: string, told: Source, known: Known) {
  const { tableState, changedSettings } = known
  // What begins after a hand is another one, also where hands have no ids, and is played by the newest settings.
  const isNext = name === 'hand_started' && tableState && isOver(tableState)
  // The finished hand's id goes, so that it isn't carried into the new one. The raised turn gives
  // nameHand another number: after turn 4 the name is made from 5.
  const before = isNext
    ? { ...tableState, ...membersOf(TABLE)({ ...changedSettings }), handId: null, turn: tableState.turn + 1 }
    : tableState
  const held = { ...known, tableState: before }
  // In a phase change the members beside the state count more than those in it, so they are laid
  // over it before the table is read.
  const said = name === 'phase_change' && isSource(told.state) ? { ...told.state, ...told } : told.state
  // A table_state may be the table itself, without a state around it. It must show players or a
  // phase, or else a bare notice that somebody joined would be read as an empty table.
  const sent = [said, name === 'table_state' && (told.players ?? told.phase) && told].find(isSource)
  // Without a sent table the earlier one goes on, except for the seconds left, which held only for
  // the moment they were told.
  const table = sent ? readTable(sent, held) : before && { ...before, timeRemaining: null }
  const change = Object.hasOwn(CHANGES, name) ? CHANGES[name] : undefined
  // Applied to a sent table as well, so cards opened by the message are added to the state that
  // came with it. Without a table there is nothing to change.
  const after = table && change ? changeTable(table, change(table, told), held) : table
  return { before, after, isSent: sent !== undefined }
}

/**
 * Gives undefined for a frame that isn't an object, a name found in neither MESSAGES nor CHANGES,
 * a repeated start or a missing needed member. Callers must expect that as an ordinary outcome.
 */
export function readMessage(frame: unknown, known: Known): Heard | undefined {
  const message = toCamelCase(frame)
  if (!isSource(message)) return undefined
  const name = ALIASES[String(message.type)] ?? String(message.type)
  const isMessage = Object.hasOwn(MESSAGES, name)
  if (!isMessage && !Object.hasOwn(CHANGES, name)) return undefined
  // A name known only to CHANGES, such as chips_added, matters just for the table.
  const type = (isMessage ? name : 'table_state') as Type

  const told = unpack(message)
  const { before, after, isSent } = followMessage(name, told, known)
  // A hand begins once, however often it is said.
  const heldId = known.tableState?.handId
  // Compares with the table as the caller knows it, not with before, where followMessage may have
  // emptied the id.
  if (type === 'hand_started' && heldId && after?.handId === heldId) return undefined
  // The newer table comes first: readResult searches in this order and takes the first one's phase
  // as the present.
  const tables = [after, before].filter((one) => one != null)
  const data = 'data' in MESSAGES[type] && readResult(told, tables)
  // Only here are the shares added to the stacks. A table sent with the message is taken as it
  // stands, since paying the winners again would count them twice.
  const isOverUnseen = type === 'hand_complete' && !isSent
  const state = after && data && isOverUnseen ? clearTable(after, data.winners) : after
  const isAnnounced = message.type === 'winner_announcement'
  // With no times sent this is 600 + 2500 + 2000 = 5100 ms. For a plain showdown it stays
  // undefined, and MESSAGES puts in 2000.
  const shownMs = isAnnounced ? sum(Object.values(shape(ANNOUNCED)(told) ?? {})) : undefined
  // What was worked out is spread last and replaces raw members of the same name. A message that
  // needs a state comes to nothing while no table is known.
  const members = shape<object>(MESSAGES[type])({ ...told, data, state, shownMs })
  return members && ({ type, ...members } as Heard)
}
