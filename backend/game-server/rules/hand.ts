import type { Card } from '../../../src/poker/cards/codes.ts'
import { evaluate } from '../../../src/poker/cards/evaluate.ts'
import { type Positions, STRADDLE } from './blinds.ts'
import { type Board, isComplete, openAll, openStreet } from './board.ts'
import { buildPots, findUncalled, type Pot, sharePot } from './pots.ts'

export interface HandSeat {
  seat: number
  /** What is left in front of the player. */
  stack: number
  /** Put in on this street. */
  bet: number
  /** Put in during the whole hand. */
  total: number
  /** The part of it that nobody has to match, such as an ante paid for the whole table. */
  dead: number
  cards: readonly Card[]
  isFolded: boolean
  /** How high the bet was when the player last acted on this street; null until he has. */
  answered: number | null
}

/** One hand. Plain data: the same state and the same act always lead to the same state. */
export interface Hand extends Positions, Board {
  /** Round the table, from the lowest number. */
  seats: readonly HandSeat[]
  currentBet: number
  /** By how much the last full raise was higher. */
  minRaise: number
  bigBlindAmount: number
  /** Who bet or raised last on this street. */
  aggressor: number | null
  /** Whose decision it is; null once there are none left. */
  toAct: number | null
}

export interface HandSetup extends Positions {
  /** Somebody who makes up for blinds posts one part as a bet and the other for everybody to win. */
  players: readonly { seat: number; stack: number; post?: { live: number; dead: number } }[]
  smallBlindAmount: number
  bigBlindAmount: number
  ante?: number
  /** Either is paid for the whole table, in place of everybody's ante. */
  buttonAnte?: number
  bigBlindAnte?: number
  /** Who has put in twice the big blind, in the order in which they act. */
  straddles?: readonly number[]
  /** Everybody pays so many big blinds, nobody a blind, and the betting begins on the flop. */
  bombPot?: { multiplier: number; isDoubleBoard: boolean }
  /** All cards, shuffled. */
  deck: readonly Card[]
}

export type Act =
  | { kind: 'fold' }
  | { kind: 'check' }
  | { kind: 'call' }
  | { kind: 'allin' }
  /** The amount is what the player's bet comes to on this street. */
  | { kind: 'bet' | 'raise'; amount: number }

/** Takes as much as there is. */
function put(player: HandSeat, amount: number): number {
  const paid = Math.min(amount, player.stack)
  player.stack -= paid
  player.total += paid
  return paid
}

/** Whoever has too little for everything pays his blind first. */
function post(player: HandSeat, setup: HandSetup, owed = { live: 0, dead: 0 }) {
  const { bombPot, smallBlindAmount, bigBlindAmount, buttonAnte = 0, bigBlindAnte = 0 } = setup
  if (bombPot) {
    put(player, bombPot.multiplier * bigBlindAmount)
    return
  }
  const isBigBlind = player.seat === setup.bigBlind
  const blind = isBigBlind ? bigBlindAmount : player.seat === setup.smallBlind ? smallBlindAmount : 0
  const straddle = setup.straddles?.includes(player.seat) ? STRADDLE * bigBlindAmount : 0
  player.bet = put(player, Math.max(blind, straddle, owed.live))
  const tableAnte = (player.seat === setup.button ? buttonAnte : 0) + (isBigBlind ? bigBlindAnte : 0)
  player.dead = put(player, owed.dead + tableAnte)
  if (!buttonAnte && !bigBlindAnte) put(player, setup.ante ?? 0)
  if (player.stack || player.dead < player.total) return
  // All that he had went into the ante. Up to a big blind it counts as his bet, so that he plays for what others answer.
  player.bet = Math.min(player.dead, bigBlindAmount)
  player.dead -= player.bet
}

/** Posts and deals. */
export function dealHand(setup: HandSetup): Hand {
  const { button, smallBlind, bigBlind, bigBlindAmount, bombPot, deck } = setup
  const players = [...setup.players].sort((one, other) => one.seat - other.seat)
  const count = players.length
  const first = players.findIndex(({ seat }) => seat > button)
  const seats = players.map(({ seat, stack, post: owed }, index) => {
    const place = (index - Math.max(first, 0) + count) % count
    const cards = [deck[place], deck[place + count]] as Card[]
    const player = { seat, stack, bet: 0, total: 0, dead: 0, cards, isFolded: false, answered: null }
    post(player, setup, owed)
    return player
  })
  const straddler = setup.straddles?.at(-1)
  const highest = straddler === undefined ? bigBlindAmount : STRADDLE * bigBlindAmount
  const hand: Hand = {
    button,
    smallBlind,
    bigBlind,
    phase: 'preflop',
    board: [],
    secondBoard: bombPot?.isDoubleBoard ? [] : null,
    deck: deck.slice(count * 2),
    seats,
    currentBet: highest,
    minRaise: highest,
    bigBlindAmount,
    aggressor: null,
    toAct: null,
  }
  return bombPot ? passTurn(nextStreet(hand), button) : passTurn(hand, straddler ?? bigBlind)
}

const findPlayer = ({ seats }: Hand, seat: number) => seats.find((player) => player.seat === seat)

/** Somebody may raise again only what was raised by a full raise since he acted, in one step or several. */
const mayRaise = ({ currentBet, minRaise }: Hand, { answered }: HandSeat) =>
  answered === null || currentBet - answered >= minRaise

export interface Options {
  canCheck: boolean
  /** What calling costs, 0 where there is nothing to call. */
  toCall: number
  /** The lowest and the highest total that a bet or raise may come to; null where none is open. */
  raise: { from: number; to: number } | null
}

/** What the player whose turn it is may do; he can always fold. */
export function optionsOf(hand: Hand): Options | null {
  const player = hand.toAct === null ? undefined : findPlayer(hand, hand.toAct)
  if (!player) return null
  const all = player.bet + player.stack
  const isOpen = all > hand.currentBet && mayRaise(hand, player) && hasOpponent(hand, player)
  return {
    canCheck: player.bet === hand.currentBet,
    toCall: Math.min(hand.currentBet - player.bet, player.stack),
    raise: isOpen ? { from: Math.min(hand.currentBet + hand.minRaise, all), to: all } : null,
  }
}

/** Somebody else still has chips to answer with. */
const hasOpponent = ({ seats }: Hand, { seat }: HandSeat) =>
  seats.some((other) => other.seat !== seat && !other.isFolded && other.stack > 0)

/** The street after an act, or in words why that is impossible. Nobody's turn follows the last one. */
export function actOnStreet(hand: Hand, seat: number, wanted: Act): Hand | string {
  const options = hand.toAct === seat ? optionsOf(hand) : null
  if (!options) return 'Сейчас не ваш ход'
  const { canCheck, toCall, raise } = options
  const player = { ...(findPlayer(hand, seat) as HandSeat) }
  const next = { ...hand }
  next.seats = hand.seats.map((one) => (one.seat === seat ? player : one))
  const all = player.bet + player.stack
  const isCall =
    wanted.kind === 'call' || (wanted.kind === 'allin' && toCall > 0 && (!raise || all <= hand.currentBet))
  if (wanted.kind === 'fold') player.isFolded = true
  else if (wanted.kind === 'check') {
    if (!canCheck) return `Нужно ответить на ставку: ${toCall}`
  } else if (isCall) {
    if (canCheck) return 'Отвечать не на что'
    player.bet += put(player, toCall)
  } else {
    const amount = wanted.kind === 'allin' ? all : (wanted as { amount: number }).amount
    if (!raise) return 'Повышать уже нельзя'
    if (!Number.isInteger(amount) || amount < raise.from || amount > raise.to)
      return `Ставка может быть от ${raise.from} до ${raise.to}`
    player.bet += put(player, amount - player.bet)
    next.currentBet = amount
    // An all-in that is no full raise leaves the next one as large as before.
    next.minRaise = Math.max(hand.minRaise, amount - hand.currentBet)
    next.aggressor = seat
  }
  player.answered = next.currentBet
  return passTurn(next, seat)
}

/** The same, with the next street open where this one has ended. */
export function act(hand: Hand, seat: number, wanted: Act): Hand | string {
  const next = actOnStreet(hand, seat, wanted)
  return typeof next === 'string' ? next : goOn(next)
}

/** What comes nearest to an act that may be impossible, for players who can't be asked again. */
export function pullIntoRange(hand: Hand, seat: number, wanted: Act): Act {
  const options = hand.toAct === seat ? optionsOf(hand) : null
  if (!options) return wanted
  const { canCheck, toCall, raise } = options
  if (wanted.kind === 'fold') return wanted
  if (wanted.kind === 'check') return { kind: canCheck ? 'check' : 'fold' }
  if (wanted.kind === 'allin' && (toCall || raise)) return wanted
  if (!raise || wanted.kind === 'call' || wanted.kind === 'allin')
    return { kind: canCheck ? 'check' : 'call' }
  const amount = Math.floor(wanted.amount) || 0
  return { ...wanted, amount: Math.min(Math.max(amount, raise.from), raise.to) }
}

function nextStreet(hand: Hand): Hand {
  const next = openStreet(hand)
  next.currentBet = 0
  next.minRaise = hand.bigBlindAmount
  next.aggressor = null
  next.seats = hand.seats.map((player) => {
    const fresh = { ...player }
    fresh.bet = 0
    fresh.answered = null
    return fresh
  })
  return next
}

/** Finds whose decision comes next on this street, in a hand that nobody has seen yet. */
function passTurn(hand: Hand, from: number): Hand {
  let alive = 0
  let able = 0
  let highest = 0
  for (const { isFolded, stack, bet } of hand.seats) {
    if (isFolded) continue
    alive++
    if (stack) able++
    if (bet > highest) highest = bet
  }
  hand.toAct = null
  if (alive < 2) return hand
  // A blind that nobody could pay in full asks a last player for no more than the others have bet.
  const asked = able > 1 ? hand.currentBet : highest
  let first: number | null = null
  for (const { seat, isFolded, stack, bet, answered } of hand.seats) {
    if (isFolded || !stack || (bet >= asked && (able < 2 || answered !== null))) continue
    first ??= seat
    if (seat <= from) continue
    hand.toAct = seat
    return hand
  }
  hand.toAct = first
  return hand
}

/** Ends a street without decisions: its bets are in the pot, and the next one opens if there are two who can still bet. */
export function goOn(hand: Hand): Hand {
  if (hand.toAct !== null) return hand
  const able = hand.seats.filter(({ isFolded, stack }) => !isFolded && stack)
  if (able.length > 1 && !isComplete(hand)) return passTurn(nextStreet(hand), hand.button)
  return { ...hand, currentBet: 0, seats: hand.seats.map((player) => ({ ...player, bet: 0 })) }
}

const isUncontested = ({ seats }: Hand) => seats.filter(({ isFolded }) => !isFolded).length < 2

/** The betting is over before the last card: the rest of the board only has to be opened. */
export const hasCardsToCome = (hand: Hand) => hand.toAct === null && !isComplete(hand) && !isUncontested(hand)

export const canRunTwice = (hand: Hand) => hasCardsToCome(hand) && !hand.secondBoard

/** Opens the rest of the board, or twice the rest: each is then worth half of every pot. */
export const runOut = (hand: Hand, times: 1 | 2 = 1): Hand =>
  hasCardsToCome(hand) ? openAll(hand, canRunTwice(hand) ? times : 1) : hand

export interface Rake {
  percent: number
  /** The most that is taken from one hand; 0 for no limit. */
  cap: number
}

export interface Outcome {
  /** What each seat gets, returned chips included. */
  paid: ReadonlyMap<number, number>
  /** What nobody has matched. */
  returned: { seat: number; amount: number } | null
  /** What each seat has won on the first board and, where there is one, on the second. */
  won: readonly ReadonlyMap<number, number>[]
  pots: readonly (Pot & { winners: readonly number[]; secondWinners?: readonly number[] })[]
  rake: number
  /** Everybody else has folded: no cards are shown. */
  isUncontested: boolean
}

/** Who gets what, once no decision is left. What is missing of the board is opened once. */
export function settle(ended: Hand, { percent, cap }: Rake = { percent: 0, cap: 0 }): Outcome {
  const hand = runOut(ended)
  const isQuiet = isUncontested(hand)
  const returned = findUncalled(hand.seats)
  const stakes = hand.seats.map((player) =>
    player.seat === returned?.seat ? { ...player, total: player.total - returned.amount } : player,
  )
  const matched = stakes.reduce((sum, { total }) => sum + total, 0)
  const wanted = hand.board.length ? Math.floor((matched * percent) / 100) : 0
  const rake = cap ? Math.min(wanted, cap) : wanted
  const boards = [hand.board, ...(hand.secondBoard && !isQuiet ? [hand.secondBoard] : [])]
  const order = [
    ...stakes.filter(({ seat }) => seat > hand.button),
    ...stakes.filter(({ seat }) => seat <= hand.button),
  ].filter(({ isFolded }) => !isFolded)
  const values = boards.map(
    (board) => new Map(order.map(({ seat, cards }) => [seat, isQuiet ? 0 : evaluate([...cards, ...board])])),
  )
  const won = boards.map(() => new Map<number, number>())
  let taken = rake
  const pots = buildPots(stakes).map((pot) => {
    const fee = Math.min(taken, pot.amount)
    taken -= fee
    const net = pot.amount - fee
    const [winners = [], secondWinners] = values.map((value, index) => {
      const able = order.filter(({ seat }) => pot.seats.includes(seat))
      const best = Math.max(...able.map(({ seat }) => value.get(seat) ?? 0))
      const winners = able.filter(({ seat }) => value.get(seat) === best).map(({ seat }) => seat)
      const share = index ? Math.floor(net / 2) : Math.ceil(net / boards.length)
      for (const [seat, amount] of sharePot(share, winners)) add(won[index], seat, amount)
      return winners
    })
    return { ...pot, winners, ...(secondWinners && { secondWinners }) }
  })
  const paid = new Map<number, number>()
  for (const board of won) for (const [seat, amount] of board) add(paid, seat, amount)
  if (returned) add(paid, returned.seat, returned.amount)
  return { paid, returned, won, pots, rake, isUncontested: isQuiet }
}

const add = (sums: Map<number, number> | undefined, seat: number, amount: number) =>
  sums?.set(seat, (sums.get(seat) ?? 0) + amount)
