import type { SeatNotes, SeatRecord, TableRecord } from '../records.ts'
import {
  type Absence,
  dealIn,
  findStraddles,
  firstPositions,
  missHand,
  nextPositions,
  type Positions,
  type Sitter,
  wantsToPost,
} from '../rules/blinds.ts'
import { type Act, type Hand, type HandSetup, optionsOf } from '../rules/hand.ts'

const TIME_BANK = { most: 60, mostInTournament: 120, grows: 5, everyHands: 10 }
/** Whoever doesn't play gives his seat to others after so many rounds, or after so long. */
const LONGEST_ABSENCE = { orbits: 4, ms: 10 * 60_000 }

/** In a tournament also those get cards who aren't there. */
export const isReady = ({ isOut, stack }: SeatRecord, { tournament }: TableRecord) =>
  stack > 0 && (!isOut || !!tournament)

export const isGone = ({ notes: { orbits = 0, awaySince } }: SeatRecord, now: number) =>
  orbits >= LONGEST_ABSENCE.orbits || (awaySince !== undefined && now - awaySince > LONGEST_ABSENCE.ms)

/** Seconds that a seat has to spare. */
export const timeBankOf = ({ notes }: SeatRecord, { time_bank_seconds }: TableRecord) =>
  notes.timeBank ?? time_bank_seconds

const absenceOf = ({ notes: { missed = 'both', orbits = 0 } }: SeatRecord): Absence => ({ missed, orbits })

const sitterOf = (seat: SeatRecord): Sitter => {
  const { postDead = false, waitForBB = false, autoPostBlinds = true } = seat.notes
  const isPosting = wantsToPost({ postDead, waitForBB }, autoPostBlinds)
  return { seat: seat.seat, missed: absenceOf(seat).missed, isPosting }
}

export interface Wishes {
  /** Players who want to straddle. */
  straddlers: ReadonlySet<string>
  /** Who has agreed to a bomb pot: nobody else pays for it. */
  bombers: readonly string[]
  draw(below: number): number
}

/** Who plays the next hand, and what everybody puts in. */
export function setUp(record: TableRecord, { straddlers, bombers, draw }: Wishes): Omit<HandSetup, 'deck'> {
  const { last, seats } = record
  const ready = seats.filter((seat) => isReady(seat, record))
  const numbers = ready.map(({ seat }) => seat)
  const { small_blind: smallBlindAmount, big_blind: bigBlindAmount, ante } = record
  const amounts = { smallBlindAmount, bigBlindAmount, ante }
  const first = () => firstPositions(numbers[draw(numbers.length)] ?? 0, numbers)
  const withStack = ({ seat, ...rest }: { seat: number; post?: { live: number; dead: number } }) => ({
    ...rest,
    seat,
    stack: ready.find((one) => one.seat === seat)?.stack ?? 0,
  })
  const asked = ready.filter(({ playerId }) => bombers.includes(playerId))
  if (asked.length > 1) {
    const { bomb_pot_multiplier: multiplier, bomb_pot_double_board: isDoubleBoard } = record
    return {
      ...amounts,
      ...(last ?? first()),
      players: asked.map(withStack),
      bombPot: { multiplier, isDoubleBoard },
    }
  }
  const dealt = !last
    ? { ...first(), players: ready }
    : record.tournament
      ? { ...nextPositions(last, numbers), players: ready }
      : dealIn(last, ready.map(sitterOf), amounts)
  const players = dealt.players.map(withStack)
  const { button, smallBlind, bigBlind } = dealt
  const straddles = findStraddles(
    dealt,
    players.map(({ seat, stack }) => {
      const playerId = ready.find((one) => one.seat === seat)?.playerId ?? ''
      return { seat, stack, wantsStraddle: straddlers.has(playerId) }
    }),
    {
      straddleEnabled: record.straddle_enabled,
      mississippiStraddleEnabled: record.mississippi_straddle_enabled,
      maxStraddleCount: record.max_straddle_count,
      bigBlindAmount,
    },
  )
  return {
    ...amounts,
    button,
    smallBlind,
    bigBlind,
    players,
    straddles,
    buttonAnte: record.button_ante_enabled ? record.button_ante_amount : 0,
    bigBlindAnte: record.big_blind_ante_enabled ? record.big_blind_ante_amount : 0,
  }
}

/** What is to be remembered of a seat once a hand is dealt, with cards for him or without. */
export function noteDeal(
  seat: SeatRecord,
  record: TableRecord,
  { players, bombPot, ...now }: Positions & Pick<HandSetup, 'players' | 'bombPot'>,
  at: number,
): SeatNotes {
  const { awaySince = at, postDead: _, waitForBB: __, hands: before = 0, ...notes } = seat.notes
  if (record.tournament) {
    const { level, timeBankPerLevel } = record.tournament
    const grown = timeBankOf(seat, record) + (level - (seat.notes.level ?? level)) * timeBankPerLevel
    return { ...seat.notes, level, timeBank: Math.min(TIME_BANK.mostInTournament, grown) }
  }
  if (players.some((player) => player.seat === seat.seat)) {
    const isGrowing = before + 1 >= TIME_BANK.everyHands
    const bank = timeBankOf(seat, record)
    const timeBank = isGrowing ? Math.max(bank, Math.min(TIME_BANK.most, bank + TIME_BANK.grows)) : bank
    // A bomb pot has no blinds, so it makes up for none.
    const missed = bombPot ? absenceOf(seat).missed : 'nothing'
    return { ...notes, hands: isGrowing ? 0 : before + 1, timeBank, missed, orbits: 0 }
  }
  const absence =
    record.last && !bombPot ? missHand(absenceOf(seat), seat.seat, record.last, now) : absenceOf(seat)
  return isReady(seat, record) ? { ...seat.notes, ...absence } : { ...seat.notes, ...absence, awaySince }
}

/** Whoever isn't there pays his blinds and folds. Where nobody is, all play on until one has everything. */
export function actForAbsent(hand: Hand, seats: readonly SeatRecord[]): Act {
  const isAnybodyHere = hand.seats.some(
    ({ seat, isFolded }) => !isFolded && seats.some((one) => one.seat === seat && !one.isOut),
  )
  if (optionsOf(hand)?.canCheck) return { kind: 'check' }
  return { kind: isAnybodyHere ? 'fold' : 'call' }
}
