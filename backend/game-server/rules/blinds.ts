export interface Positions {
  /** The button and the small blind may stand at an empty seat. */
  button: number
  smallBlind: number
  bigBlind: number
}

/** The seats after one, round the table; itself comes last. */
export function seatsAfter(seat: number, seats: readonly number[]): number[] {
  const sorted = [...seats].sort((one, other) => one - other)
  return [...sorted.filter((one) => one > seat), ...sorted.filter((one) => one <= seat)]
}

const next = (seat: number, seats: readonly number[]) => seatsAfter(seat, seats)[0] as number
const before = (seat: number, seats: readonly number[]) =>
  seatsAfter(seat, seats)
    .filter((one) => one !== seat)
    .at(-1) as number

/** Strictly between the two, round the table. */
const isBetween = (from: number, seat: number, to: number) =>
  from < to ? from < seat && seat < to : from > to && (seat > from || seat < to)

/** For a table's first hand, whose button is drawn by lot. */
export function firstPositions(button: number, seats: readonly number[]): Positions {
  if (seats.length === 2) return { button, smallBlind: button, bigBlind: next(button, seats) }
  const smallBlind = next(button, seats)
  return { button, smallBlind, bigBlind: next(smallBlind, seats) }
}

/**
 * The big blind moves on by one player each hand, so that nobody pays it twice or is passed over; the small blind and
 * the button follow it. Of two players the button is the small blind.
 */
export function nextPositions(last: Positions, seats: readonly number[]): Positions {
  const bigBlind = next(last.bigBlind, seats)
  if (seats.length === 2) {
    const button = next(bigBlind, seats)
    return { button, smallBlind: button, bigBlind }
  }
  const smallBlind = last.bigBlind
  const button = last.smallBlind
  // After two have become three, the seats of the last hand may not lie in a row.
  const isInOrder = isBetween(button, smallBlind, bigBlind)
  return { button: isInOrder ? button : before(smallBlind, seats), smallBlind, bigBlind }
}

/** The blinds that went by without somebody. Who is new at a cash table has missed both. */
export type Missed = 'nothing' | 'small' | 'both'

export interface Sitter {
  seat: number
  missed: Missed
  /** Pays what he has missed to be dealt in at once; otherwise he waits for the big blind. */
  isPosting: boolean
}

/** What somebody has asked for counts, and of two wishes the cheaper one; otherwise his standing order. */
export const wantsToPost = (
  { postDead, waitForBB }: { postDead: boolean; waitForBB: boolean },
  autoPostBlinds: boolean,
) => !waitForBB && (postDead || autoPostBlinds)

export interface Dealt {
  seat: number
  post?: { live: number; dead: number }
}

/** Who of two or more that want to play gets cards in the next hand, where the blinds lie, and who posts what. */
export function dealIn(
  last: Positions,
  sitters: readonly Sitter[],
  { smallBlindAmount, bigBlindAmount }: { smallBlindAmount: number; bigBlindAmount: number },
): Positions & { players: Dealt[] } {
  const seatsOf = (some: readonly Sitter[]) => some.map(({ seat }) => seat)
  const order = seatsAfter(last.bigBlind, seatsOf(sitters))
  const due = order[0] as number
  const willing = sitters.filter(
    ({ seat, missed, isPosting }) => seat === due || missed === 'nothing' || isPosting,
  )
  const { button, smallBlind } = nextPositions(last, seatsOf(willing))
  // Nobody comes in where he would have the blinds behind him without having paid them.
  const coming = willing.filter(
    ({ seat, missed }) =>
      seat === due || !(isBetween(button, seat, smallBlind) || (seat === smallBlind && missed !== 'nothing')),
  )
  const isGoingOn = sitters.filter(({ missed }) => missed === 'nothing').length > 1
  if (!isGoingOn || coming.length < 2) {
    // One player alone has nobody to owe anything to, and strangers even less: the game begins afresh.
    const before = order.at(-1) as number
    const first = {
      button: order.length > 2 ? (order.at(-2) as number) : before,
      smallBlind: before,
      bigBlind: due,
    }
    return { ...first, players: order.map((seat) => ({ seat })) }
  }
  const players = coming.map(({ seat, missed }) => {
    if (seat === due || missed === 'nothing') return { seat }
    return { seat, post: { live: missed === 'both' ? bigBlindAmount : 0, dead: smallBlindAmount } }
  })
  return { ...nextPositions(last, seatsOf(coming)), players }
}

export interface Absence {
  missed: Missed
  /** How often the big blind has passed. */
  orbits: number
}

/** What somebody has missed after a hand in which he had no cards. */
export function missHand(absence: Absence, seat: number, last: Positions, now: Positions): Absence {
  if (isBetween(last.bigBlind, seat, now.bigBlind)) return { missed: 'both', orbits: absence.orbits + 1 }
  const isSmall = seat === last.bigBlind && absence.missed === 'nothing'
  return isSmall ? { ...absence, missed: 'small' } : absence
}

/** In big blinds. */
export const STRADDLE = 2

interface StraddleRules {
  straddleEnabled: boolean
  /** Also from the button. */
  mississippiStraddleEnabled: boolean
  maxStraddleCount: number
  bigBlindAmount: number
}

/** Whose wish to straddle counts in this hand, in the order in which they act; where only one may, the button's. */
export function findStraddles(
  { button, bigBlind }: Positions,
  players: readonly { seat: number; stack: number; wantsStraddle: boolean }[],
  rules: StraddleRules,
): number[] {
  if (!rules.straddleEnabled) return []
  const seats = players.map(({ seat }) => seat)
  const places = new Set<number>()
  if (seats.length > 2) places.add(next(bigBlind, seats))
  if (rules.mississippiStraddleEnabled) places.add(button)
  const wishes = [...places].filter((place) =>
    players.some(
      ({ seat, stack, wantsStraddle }) =>
        seat === place && wantsStraddle && stack >= STRADDLE * rules.bigBlindAmount,
    ),
  )
  return wishes.slice(Math.max(0, wishes.length - rules.maxStraddleCount))
}
