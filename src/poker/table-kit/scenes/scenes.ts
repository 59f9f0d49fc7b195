import type { Phase, TablePlayer, TableState } from '../table-state.ts'

/** How long the server lets the cards of a street wait, in milliseconds; what it doesn't say is the table's own pace. */
export interface PhaseTimings {
  preDealDelay?: number
  dealDelay?: number
}

export interface Share {
  seatNumber: number
  amount: number
}

/** What is played when the table changes. All begin at once, the pot goes out after the last bets have come in. */
export type Scene =
  | { kind: 'deal' }
  | { kind: 'street'; phase: Phase; slots: readonly number[]; preDealDelay: number; dealDelay: number }
  | { kind: 'turn-over'; slots: readonly number[] }
  | { kind: 'reveal'; seats: readonly number[] }
  | { kind: 'collect'; bets: readonly Share[] }
  | { kind: 'pay'; shares: readonly Share[] }

/** What the viewer has seen of the table, up to its last state. */
export interface View {
  state: TableState
  /** Counts the hands: the cards of another hand are other cards. */
  hand: number
  /** The hand's id, once the server has sent it. */
  handId: string | null
  /** Whether he saw this hand being dealt; who comes later sees the others' cards only when they are shown. */
  isDealt: boolean
  /** Between the state before and this one. */
  scenes: readonly Scene[]
}

const isEarly = (phase: Phase) => phase === 'preflop' || phase === 'flop'

const NEW_SLOTS: Partial<Record<Phase, { after?: Phase; slots: readonly number[] }>> = {
  flop: { slots: [0, 1, 2] },
  turn: { after: 'flop', slots: [3] },
  river: { after: 'turn', slots: [4] },
}

export const openTable = (state: TableState): View => ({
  state,
  hand: 0,
  handId: state.handId,
  isDealt: isEarly(state.phase),
  scenes: isEarly(state.phase) ? [{ kind: 'deal' }] : [],
})

function isNewHand({ state, handId }: View, next: TableState): boolean {
  if (next.phase === 'waiting') return false
  return state.phase === 'waiting' || Boolean(handId && next.handId && next.handId !== handId)
}

function streetScene(before: Phase, phase: Phase, timings: PhaseTimings | null | undefined): Scene[] {
  const dealt = NEW_SLOTS[phase]
  if (!dealt || before === phase || (dealt.after && dealt.after !== before)) return []
  const preDealDelay = timings?.preDealDelay ?? (phase === 'flop' ? 400 : 300)
  const dealDelay = timings?.dealDelay ?? (phase === 'flop' ? 120 : 0)
  return [{ kind: 'street', phase, slots: dealt.slots, preDealDelay, dealDelay }]
}

const isKnown = (cards: readonly string[] | undefined) =>
  Boolean(cards && cards.length > 1 && !cards.slice(0, 2).includes('??'))

export const showdownOf = ({ playerId }: TablePlayer, { showdownPlayers }: TableState) =>
  showdownPlayers?.find((one) => one.playerId === playerId)

/** The cards of a player that everybody sees. */
export function openCardsOf(player: TablePlayer, state: TableState): readonly string[] | undefined {
  if ((state.phase !== 'showdown' && !state.hasOpenCards) || player.isFolded) return undefined
  return [showdownOf(player, state)?.holeCards, player.holeCards].find(isKnown)
}

const openSeats = (state: TableState) =>
  state.players.filter((one) => openCardsOf(one, state)).map((one) => one.seatNumber)

/** Everybody who gets something, as long as he is still at the table. */
const sharesOf = ({ winners = [], players }: TableState): Share[] =>
  winners.flatMap(({ playerId, amount }) => {
    const seatNumber = players.find((one) => one.playerId === playerId)?.seatNumber
    return seatNumber === undefined ? [] : [{ seatNumber, amount }]
  })

function scenesWithinHand(before: TableState, next: TableState): Scene[] {
  const scenes: Scene[] = []
  const bets = before.players.filter((one) => one.betAmount > 0)
  if (bets.length && !next.players.some((one) => one.betAmount > 0))
    scenes.push({
      kind: 'collect',
      bets: bets.map(({ seatNumber, betAmount: amount }) => ({ seatNumber, amount })),
    })
  if (next.phase !== 'showdown') return scenes
  const slots = next.communityCards.flatMap((card, slot) =>
    before.communityCards[slot] === card ? [] : [slot],
  )
  if (slots.length) scenes.push({ kind: 'turn-over', slots })
  const seats = openSeats(next).filter((seat) => !openSeats(before).includes(seat))
  if (seats.length) scenes.push({ kind: 'reveal', seats })
  const shares = before.phase === 'showdown' && before.winners?.length ? [] : sharesOf(next)
  if (shares.length) scenes.push({ kind: 'pay', shares })
  return scenes
}

/** A hand is dealt once, though its id may come late. Another id is another hand, also without a pause between. */
export function followTable(view: View, next: TableState, timings?: PhaseTimings | null): View {
  const { state: before } = view
  const street = streetScene(before.phase, next.phase, timings)
  if (isNewHand(view, next)) {
    const isDealt = isEarly(next.phase)
    const scenes: Scene[] = isDealt ? [{ kind: 'deal' }, ...street] : street
    return { state: next, hand: view.hand + 1, handId: next.handId, isDealt, scenes }
  }
  const isPlaying = next.phase !== 'waiting'
  return {
    state: next,
    hand: view.hand,
    handId: isPlaying ? (next.handId ?? view.handId) : null,
    isDealt: isPlaying && view.isDealt,
    scenes: isPlaying ? [...street, ...scenesWithinHand(before, next)] : [],
  }
}
