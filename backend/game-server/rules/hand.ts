import type { Card } from '../../../src/poker/cards/codes.ts'
import { evaluate } from '../../../src/poker/cards/evaluate.ts'
import { type Positions, seatsAfter } from './blinds.ts'
import { buildPots, findUncalled, type Pot, sharePot } from './pots.ts'

export interface HandSeat {
  seat: number
  /** What is left in front of the player. */
  stack: number
  /** Put in on this street. */
  bet: number
  /** Put in during the whole hand. */
  total: number
  cards: readonly Card[]
  isFolded: boolean
  /** How high the bet was when the player last acted on this street; null until he has. */
  answered: number | null
}

export type Phase = 'preflop' | 'flop' | 'turn' | 'river'

/** One hand. Plain data: the same state and the same act always lead to the same state. */
export interface Hand extends Positions {
  seats: readonly HandSeat[]
  phase: Phase
  board: readonly Card[]
  /** What is still to come, in its order. */
  deck: readonly Card[]
  currentBet: number
  /** By how much the last full raise was higher. */
  minRaise: number
  bigBlindAmount: number
  /** Whose decision it is; null once there are none left. */
  turn: number | null
}

export interface HandSetup extends Positions {
  players: readonly { seat: number; stack: number }[]
  smallBlindAmount: number
  bigBlindAmount: number
  ante?: number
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

const PHASES: readonly Phase[] = ['preflop', 'flop', 'turn', 'river']
const BOARD: Record<Phase, number> = { preflop: 0, flop: 3, turn: 1, river: 1 }

function put(player: HandSeat, amount: number, isBet: boolean): HandSeat {
  const paid = Math.min(amount, player.stack)
  return {
    ...player,
    stack: player.stack - paid,
    total: player.total + paid,
    bet: isBet ? player.bet + paid : player.bet,
  }
}

const change = (hand: Hand, seat: number, next: (player: HandSeat) => HandSeat): Hand => ({
  ...hand,
  seats: hand.seats.map((player) => (player.seat === seat ? next(player) : player)),
})

/** Posts and deals. Whoever has too little for both pays his blind before the ante. */
export function dealHand(setup: HandSetup): Hand {
  const { players, smallBlindAmount, bigBlindAmount, ante = 0, deck, ...rest } = setup
  const { button, smallBlind, bigBlind } = rest
  const order = seatsAfter(
    button,
    players.map(({ seat }) => seat),
  )
  const hand: Hand = {
    button,
    smallBlind,
    bigBlind,
    phase: 'preflop',
    board: [],
    deck: deck.slice(order.length * 2),
    currentBet: bigBlindAmount,
    minRaise: bigBlindAmount,
    bigBlindAmount,
    turn: null,
    seats: players.map(({ seat, stack }) => {
      const place = order.indexOf(seat)
      const cards = [deck[place], deck[place + order.length]] as Card[]
      const fresh = { seat, stack, bet: 0, total: 0, cards, isFolded: false, answered: null }
      const blind = seat === bigBlind ? bigBlindAmount : seat === smallBlind ? smallBlindAmount : 0
      return put(put(fresh, blind, true), ante, false)
    }),
  }
  return moveOn(hand, bigBlind)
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
  const player = hand.turn === null ? undefined : findPlayer(hand, hand.turn)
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

/** The next state, or in words why the act is impossible; the turn then goes on. */
export function act(hand: Hand, seat: number, wanted: Act): Hand | string {
  const options = optionsOf(hand)
  const player = findPlayer(hand, seat)
  if (!options || !player || hand.turn !== seat) return 'Сейчас не ваш ход'
  const { canCheck, toCall, raise } = options
  const answer = (next: Hand) =>
    moveOn(
      change(next, seat, (player) => ({ ...player, answered: next.currentBet })),
      seat,
    )
  if (wanted.kind === 'fold')
    return moveOn(
      change(hand, seat, (player) => ({ ...player, isFolded: true })),
      seat,
    )
  if (wanted.kind === 'check') return canCheck ? answer(hand) : `Нужно ответить на ставку: ${toCall}`
  const call = () => answer(change(hand, seat, (player) => put(player, toCall, true)))
  if (wanted.kind === 'call') return canCheck ? 'Отвечать не на что' : call()
  const amount = wanted.kind === 'allin' ? player.bet + player.stack : wanted.amount
  if (wanted.kind === 'allin' && toCall && (!raise || amount <= hand.currentBet)) return call()
  if (!raise) return 'Повышать уже нельзя'
  if (!Number.isInteger(amount) || amount < raise.from || amount > raise.to)
    return `Ставка может быть от ${raise.from} до ${raise.to}`
  const step = amount - hand.currentBet
  return answer({
    ...change(hand, seat, (player) => put(player, amount - player.bet, true)),
    currentBet: amount,
    // An all-in that is no full raise leaves the next one as large as before.
    minRaise: Math.max(hand.minRaise, step),
  })
}

/** Finds whose decision comes next, through as many streets as it takes. */
function moveOn(hand: Hand, from: number): Hand {
  const alive = hand.seats.filter(({ isFolded }) => !isFolded)
  if (alive.length < 2) return { ...hand, turn: null }
  const order = seatsAfter(
    from,
    hand.seats.map(({ seat }) => seat),
  )
  const turn = order.find((seat) => {
    const player = findPlayer(hand, seat)
    if (!player || player.isFolded || !player.stack) return false
    if (player.bet < hand.currentBet && needsAnswer(hand, player)) return true
    return player.answered === null && hasOpponent(hand, player)
  })
  if (turn !== undefined) return { ...hand, turn }
  const phase = PHASES[PHASES.indexOf(hand.phase) + 1]
  if (!phase) return { ...hand, turn: null }
  // One card is burnt before each street.
  const cards = hand.deck.slice(1, 1 + BOARD[phase])
  return moveOn(
    {
      ...hand,
      phase,
      board: [...hand.board, ...cards],
      deck: hand.deck.slice(1 + BOARD[phase]),
      currentBet: 0,
      minRaise: hand.bigBlindAmount,
      seats: hand.seats.map((player) => ({ ...player, bet: 0, answered: null })),
    },
    hand.button,
  )
}

/** A blind that nobody could match in full asks for no more than the largest bet of the others. */
const needsAnswer = ({ seats }: Hand, { seat, bet }: HandSeat) =>
  seats.some((other) => other.seat !== seat && !other.isFolded && other.bet > bet) ||
  seats.some((other) => other.seat !== seat && !other.isFolded && other.stack > 0)

export interface Rake {
  percent: number
  cap: number
}

export interface Outcome {
  /** What each seat gets, returned chips included. */
  paid: ReadonlyMap<number, number>
  pots: readonly (Pot & { winners: readonly number[] })[]
  rake: number
  /** Everybody else has folded: no cards are shown. */
  isUncontested: boolean
}

/** Who gets what, once no decision is left. */
export function settle(hand: Hand, { percent, cap }: Rake = { percent: 0, cap: 0 }): Outcome {
  const uncalled = findUncalled(hand.seats)
  const stakes = hand.seats.map((player) => ({
    ...player,
    total: player.total - (player.seat === uncalled?.seat ? uncalled.amount : 0),
  }))
  const matched = stakes.reduce((sum, { total }) => sum + total, 0)
  const rake = hand.board.length ? Math.min(Math.floor((matched * percent) / 100), cap) : 0
  const order = seatsAfter(
    hand.button,
    hand.seats.map(({ seat }) => seat),
  )
  const alive = stakes.filter(({ isFolded }) => !isFolded)
  const isUncontested = alive.length === 1
  const values = new Map(
    alive.map(({ seat, cards }) => [seat, isUncontested ? 0 : evaluate([...cards, ...hand.board])]),
  )
  const paid = new Map<number, number>()
  const pay = (seat: number, amount: number) => paid.set(seat, (paid.get(seat) ?? 0) + amount)
  if (uncalled) pay(uncalled.seat, uncalled.amount)
  let taken = rake
  const pots = buildPots(stakes).map((pot) => {
    const fee = Math.min(taken, pot.amount)
    taken -= fee
    const best = Math.max(...pot.seats.map((seat) => values.get(seat) ?? 0))
    const winners = order.filter((seat) => pot.seats.includes(seat) && values.get(seat) === best)
    for (const [seat, amount] of sharePot(pot.amount - fee, winners)) pay(seat, amount)
    return { ...pot, winners }
  })
  return { paid, pots, rake, isUncontested }
}
