import type { Json, Tables } from '../../../src/core/backend/database.types.ts'
import { sum } from '../../../src/core/sum.ts'
import { toCode } from '../../../src/poker/cards/codes.ts'
import {
  type Halt,
  HIDDEN_CARD,
  type PlayerEntry,
  type Snapshot,
  type TablePhase,
  type WatchedSeat,
  type WatchedTable,
} from '../../../src/poker/protocol.ts'
import type { SeatRecord, TableRecord } from '../records.ts'
import { type Hand, type HandSeat, type HandSetup, optionsOf } from '../rules/hand.ts'
import { findUncalled } from '../rules/pots.ts'
import { isReady, timeBankOf } from './dealing.ts'
import type { NotedAct } from './hand-record.ts'

export interface Turn {
  seat: number
  number: number
  startedAt: number
  seconds: number
  isTimeBank: boolean
}

/** A hand as far as the table has seen it. */
export interface SeenHand {
  id: string
  /** Who sat where when it was dealt: a seat may have somebody else before its hand is over. */
  sitters: ReadonlyMap<number, string>
  setup: Omit<HandSetup, 'deck'>
  /** What has been done in it, in its order. */
  acts: NotedAct[]
  /** How far it has been played. */
  played: Hand
  /** Seats whose cards lie open, once the hand is being shown to its end. */
  shown: readonly number[] | null
  /** What each seat has won, once everybody may know. */
  paid: ReadonlyMap<number, number> | null
}

/** All that there is to see at a table. */
export interface Scene {
  record: TableRecord
  hand: SeenHand | null
  turn: Turn | null
  /** Seated players whose connection is lost. */
  away: ReadonlySet<string>
  /** Those who have left, and whose seats are free once the hand is over. */
  leaving: ReadonlySet<string>
}

/** The cards of a seat as one may see them: one's own, and what lies open. Nothing else makes frames with cards. */
function cardsFor(viewer: string | null, seat: SeatRecord, hand: SeenHand, player: HandSeat): string[] {
  if (seat.playerId === viewer || hand.shown?.includes(seat.seat)) return player.cards.map(toCode)
  return player.isFolded ? [] : player.cards.map(() => HIDDEN_CARD)
}

/** A player's chips. What he has won is his, and so is what nobody can match any more. */
export function chipsOf({ played, paid }: Pick<SeenHand, 'played' | 'paid'>, player: HandSeat) {
  const { seat, stack, bet, total } = player
  if (paid) return { stack: stack + (paid.get(seat) ?? 0), bet: 0, total: 0 }
  const uncalled = played.toAct === null ? findUncalled(played.seats) : null
  const returned = uncalled?.seat === seat ? uncalled.amount : 0
  return { stack: stack + returned, bet: Math.max(0, bet - returned), total: total - returned }
}

const potOf = ({ played }: SeenHand) =>
  sum(played.seats.map((player) => chipsOf({ played, paid: null }, player).total))

function entryOf(viewer: string | null, seat: SeatRecord, scene: Scene): PlayerEntry {
  const { record, hand, away, leaving } = scene
  const isDealtIn = hand?.sitters.get(seat.seat) === seat.playerId
  const player = isDealtIn ? hand?.played.seats.find((one) => one.seat === seat.seat) : undefined
  const { stack, bet, total } =
    hand && player ? chipsOf(hand, player) : { stack: seat.stack, bet: 0, total: 0 }
  const { notes } = seat
  // Back before the hand is over he sees that he plays no more. The others learn it when it is his turn.
  const hasGivenUp = seat.playerId === viewer && leaving.has(viewer) && stack > 0
  return {
    playerId: seat.playerId,
    name: seat.name,
    avatarUrl: seat.avatarUrl,
    seatNumber: seat.seat,
    stack,
    betAmount: bet,
    totalBetInHand: total,
    holeCards: hand && player && !hasGivenUp ? cardsFor(viewer, seat, hand, player) : [],
    isFolded: hasGivenUp || (player?.isFolded ?? false),
    isAllIn: !!player && !player.isFolded && !stack && !hand?.paid,
    status: away.has(seat.playerId) ? 'disconnected' : seat.isOut ? 'sitting_out' : 'active',
    timeBank: timeBankOf(seat, record),
    sitOutOrbits: notes.orbits ?? 0,
    waitForBB: notes.waitForBB ?? false,
    isBot: false,
  }
}

const phaseOf = ({ shown, played }: SeenHand): Exclude<TablePhase, 'waiting'> =>
  shown ? 'showdown' : played.phase

/** Where a raise begins for the player whose turn it is; out of his reach if he may only call. */
function minRaiseOf(played: Hand): number {
  const raise = optionsOf(played)?.raise
  if (raise) return raise.from
  const player = played.seats.find(({ seat }) => seat === played.toAct)
  return player ? player.bet + player.stack + 1 : played.currentBet + played.minRaise
}

/** Whose turn it is, and how long it still takes. */
export function turnNow({ hand, turn }: Scene, now: number) {
  return (
    hand &&
    turn && {
      type: 'turn_changed' as const,
      currentPlayerSeat: turn.seat,
      phase: phaseOf(hand),
      turn: turn.number,
      minRaise: minRaiseOf(hand.played),
      ...clockOf(turn, now),
    }
  )
}

const clockOf = (turn: Turn | null, now: number) => ({
  actionStartTime: turn?.startedAt ?? null,
  actionTimeTotal: turn?.seconds ?? null,
  timeRemaining: turn && Math.max(0, turn.seconds - (now - turn.startedAt) / 1000),
  isTimeBankPhase: turn?.isTimeBank ?? false,
})

function haltOf({ record, hand }: Scene, now: number): Halt | null {
  if (hand) return null
  const { tournament, status, last, seats } = record
  // A new table waits, too, but may begin by itself.
  const isPaused = status === 'waiting' && (!!last || !record.auto_start_enabled)
  if (!tournament) return isPaused || status === 'paused' ? { reason: 'paused', until: null } : null
  if (tournament.status === 'paused') return { reason: 'paused', until: null }
  const until = tournament.dealsAt
  if (until && until > now) return { reason: tournament.status === 'break' ? 'break' : 'start', until }
  const deciding = seats.flatMap(({ stack, rebuyUntil }) => (stack ? [] : (rebuyUntil ?? 0)))
  if (Math.max(...deciding) > now && seats.length - deciding.length < 2)
    return { reason: 'rebuy', until: Math.max(...deciding) }
  return tournament.status === 'hand_for_hand' && status === 'waiting'
    ? { reason: 'hand_for_hand', until: null }
    : null
}

/** A hand keeps its stakes to the end, though the table may have the next ones by then. */
const stakesOf = ({ record, hand }: Scene) => ({
  smallBlind: hand?.setup.smallBlindAmount ?? record.small_blind,
  bigBlind: hand?.setup.bigBlindAmount ?? record.big_blind,
  ante: hand?.setup.ante ?? record.ante,
})

/** A table as one of those around it may see it; without a player he only watches. */
export function snapshotFor(viewer: string | null, scene: Scene, now: number): Snapshot {
  const { record, hand, turn } = scene
  const players = record.seats.map((seat) => entryOf(viewer, seat, scene))
  const me = players.find(({ playerId }) => playerId === viewer)
  const played = hand?.played
  const { button = null, smallBlind = null, bigBlind = null } = played ?? record.last ?? {}
  const ready = record.seats.filter((seat) => isReady(seat, record)).length
  return {
    handId: hand?.id ?? null,
    phase: hand ? phaseOf(hand) : 'waiting',
    pot: hand && !hand.paid ? potOf(hand) : 0,
    currentBet: hand && !hand.paid ? hand.played.currentBet : 0,
    currentPlayerSeat: turn?.seat ?? null,
    turn: turn?.number ?? 0,
    communityCards: played?.board.map(toCode) ?? [],
    secondBoard: played?.secondBoard?.map(toCode) ?? [],
    dealerSeat: button,
    smallBlindSeat: smallBlind,
    bigBlindSeat: bigBlind,
    minRaise: played ? minRaiseOf(played) : record.big_blind * 2,
    ...stakesOf(scene),
    playersNeeded: Math.max(0, 2 - ready),
    halt: haltOf(scene, now),
    players,
    actionTimer: record.action_time_seconds,
    timeBankSeconds: record.time_bank_seconds,
    timeBankInitial: record.time_bank_seconds,
    ...clockOf(turn, now),
    myCards: hand && me ? me.holeCards : [],
    mySeat: me?.seatNumber ?? null,
  }
}

const NOTED_ACTIONS = 10

/** A hand as the console's monitors see it: with no cards but those that lie open. */
export function noteOf({ turn }: Scene, hand: SeenHand, spectators: number): Partial<Tables<'poker_hands'>> {
  const { id, sitters, acts, played, shown } = hand
  const phase = phaseOf(hand)
  const seats: WatchedSeat[] = played.seats.map((player) => ({
    seat: player.seat,
    playerId: sitters.get(player.seat) ?? '',
    ...chipsOf(hand, player),
    isFolded: player.isFolded,
    ...(shown?.includes(player.seat) && { cards: player.cards.map(toCode) }),
  }))
  const table: WatchedTable = {
    phase,
    board: played.board.map(toCode),
    toAct: turn?.seat ?? null,
    dealer: played.button,
    smallBlind: played.smallBlind,
    bigBlind: played.bigBlind,
    actions: acts
      .slice(-NOTED_ACTIONS)
      .reverse()
      .map(({ seat_number: seat, phase, action_type: action, amount }) => ({
        seat,
        phase,
        action,
        amount: amount ?? 0,
      })),
    spectators,
  }
  return {
    id,
    phase,
    pot: potOf(hand),
    community_cards: table.board,
    current_player_seat: table.toAct,
    live_seats: seats as unknown as Json,
    live_table: table as unknown as Json,
  }
}
