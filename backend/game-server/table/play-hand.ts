import type { SeatRecord } from '../records.ts'
import { type Act, canRunTwice, type Hand, optionsOf, runOut } from '../rules/hand.ts'
import { beginHand, playAct } from './course.ts'
import { actForAbsent, timeBankOf } from './dealing.ts'
import { endHand } from './end-hand.ts'
import type { Client, Floor } from './floor.ts'
import type { Means } from './means.ts'
import type { Moment, Step } from './pace.ts'
import type { Seats } from './seats.ts'
import { type SeenHand, turnNow } from './view.ts'
import { GRACE_MS, type Votes } from './votes.ts'

/** For a bot that nobody plays for any more, and for an entrant who hasn't turned up yet. */
const ABANDONED_SECONDS = 3

/** What follows a hand. */
interface Dealer {
  dealLater(ms: number): void
  voidHand(fault?: unknown, reason?: string): void
}

/** Plays a hand from its first bet to the last card that is shown, and sees to it that everybody acts in time. */
export function createPlay(
  floor: Floor,
  { records, clock, handEnded }: Means,
  seats: Seats,
  votes: Votes,
  { dealLater, voidHand }: Dealer,
) {
  const { scene, clients, planNothing, seatAt, show, tellAll } = floor
  const plan = (ms: number, work: () => unknown) => floor.plan(ms, work, voidHand)
  let turns = Math.floor(clock.now() / 1000)
  /** The hand whose result the database has: whoever goes now takes nothing from it. */
  let stored: string | null = null
  let seated = 0

  /** Whoever was dealt in there. He may have been deleted since, and his seat be somebody else's. */
  function playerAt(number: number) {
    const seat = seatAt(number)
    return seat && scene.hand?.sitters.get(number) === seat.playerId ? seat : undefined
  }

  const isAbandoned = ({ isBot, playerId, notes }: SeatRecord) =>
    scene.away.has(playerId) && (isBot || (!!scene.record.tournament && !notes.hasCome))

  /** Hand for hand all tables would wait for somebody who isn't thinking. */
  const hasTimeBank = (seat: SeatRecord) =>
    !isAbandoned(seat) &&
    !(scene.record.tournament?.status === 'hand_for_hand' && floor.gone.has(seat.playerId))

  function follow(moments: readonly Moment[]) {
    for (const moment of moments) show(moment)
    return letNextAct()
  }

  async function letNextAct() {
    const { hand, record } = scene
    if (!hand) return
    const { played } = hand
    if (played.toAct === null) return dealRest(played)
    const seat = playerAt(played.toAct)
    if (!seat) return breakOff(hand)
    beginTurn(seat, isAbandoned(seat) ? ABANDONED_SECONDS : record.action_time_seconds, false)
    if (seats.leaving.has(seat.playerId)) await act(seat, { kind: 'fold' })
    else if (record.tournament && seat.isOut)
      await act(seat, actForAbsent(played, record.seats), seat.notes.missedTurns)
    else for (const client of clients) tellTurn(client)
  }

  function tellTurn(client: Client) {
    const turn = turnNow(scene, clock.now())
    if (turn) client.tell(turn)
  }

  function beginTurn({ seat }: SeatRecord, seconds: number, isTimeBank: boolean) {
    const number = isTimeBank ? turns : ++turns
    floor.setTurn({ seat, number, startedAt: clock.now(), seconds, isTimeBank })
    plan(seconds * 1000 + GRACE_MS, runOutOfTime)
  }

  async function runOutOfTime() {
    const { hand, turn } = scene
    if (!hand || !turn) return
    const seat = playerAt(turn.seat)
    if (!seat) return breakOff(hand)
    const { playerId } = seat
    const left = timeBankOf(seat, scene.record)
    if (!turn.isTimeBank && left > 0 && hasTimeBank(seat)) {
      const seconds = Math.min(left, scene.record.time_bank_seconds)
      beginTurn(seat, seconds, true)
      return tellAll(() => ({
        type: 'time_bank_activated',
        seat: seat.seat,
        playerId,
        timeUsed: seconds,
        remaining: left - seconds,
        actionStartTime: clock.now(),
        actionTimeTotal: seconds,
      }))
    }
    const missedTurns = (seat.notes.missedTurns ?? 0) + 1
    tellAll((state) => ({ type: 'timeout', data: { playerId, seat: seat.seat }, state }))
    if (missedTurns > 1) await seats.sitOut(seat)
    await act(seat, { kind: optionsOf(hand.played)?.canCheck ? 'check' : 'fold' }, missedTurns)
  }

  async function act(seat: SeatRecord, wanted: Act, missedTurns = 0): Promise<string | null> {
    const { hand, turn, record } = scene
    if (!hand || !turn || !playerAt(seat.seat)) return 'Сейчас не ваш ход'
    const moments = playAct(hand, seat.seat, wanted)
    if (typeof moments === 'string') return moments
    planNothing()
    floor.setTurn(null)
    const used = turn.isTimeBank ? Math.ceil((clock.now() - turn.startedAt) / 1000) : 0
    const timeBank = Math.max(0, timeBankOf(seat, record) - used)
    floor.changeSeat(seat, { notes: { ...seat.notes, missedTurns, timeBank } })
    await follow(moments)
    return null
  }

  /** Nobody can act any more: what the board still lacks is dealt, twice where all want it. */
  async function dealRest(played: Hand) {
    const { run_it_twice_enabled, table_type } = scene.record
    if (!run_it_twice_enabled || table_type !== 'cash' || !canRunTwice(played)) return finish(runOut(played))
    const players = played.seats.flatMap(({ seat, isFolded }) =>
      isFolded ? [] : (seatAt(seat)?.playerId ?? []),
    )
    votes.ask('run_it_twice', players, (isAccepted) => finish(runOut(played, isAccepted ? 2 : 1)))
  }

  /** Somebody who is in the hand and was deleted since. */
  async function findDeleted({ played, sitters }: SeenHand) {
    const now = await records.read(scene.record.id)
    return played.seats.find(({ seat }) => {
      const playerId = sitters.get(seat) ?? ''
      return now?.seats.every((one) => one.playerId !== playerId) && !seats.leaving.has(playerId)
    })
  }

  /** The database takes no result of this hand. */
  async function breakOff(hand: SeenHand) {
    const deleted = await findDeleted(hand)
    const told = deleted && ['Игрок', playerAt(deleted.seat)?.name, 'удалён'].filter(Boolean).join(' ')
    voidHand(undefined, told && `${told}. Раздача отменена, ставки вернулись к игрокам`)
  }

  /** Stores the result, shows it step by step, and lets the next hand follow. */
  async function finish(final: Hand) {
    const { hand, record } = scene
    if (!hand) return
    const ending = await endHand(records, record, hand, final)
    if (!ending) return breakOff(hand)
    stored = hand.id
    for (const seat of record.seats) floor.changeSeat(seat, { stack: ending.stackOf(seat) })
    handEnded?.()
    showLater(ending.steps, () => {
      floor.closeExpired()
      dealLater(ending.pauseMs)
    })
  }

  function showLater([step, ...rest]: Step[], done: () => void) {
    if (!step) return done()
    plan(step.afterMs, () => {
      show(step)
      showLater(rest, done)
    })
  }

  return {
    begin: (hand: SeenHand, dealt: Hand) => follow(beginHand(hand, dealt, scene.record.seats)),
    tellTurn,
    /** As soon as somebody is missing nobody goes on with a hand that won't count. `people` is how many have a seat by now. */
    async breakOffBroken(people: number) {
      const { hand } = scene
      const isMissing = people < seated || hand?.played.seats.some(({ seat }) => !playerAt(seat))
      seated = people
      if (hand && hand.id !== stored && isMissing && (await findDeleted(hand))) await breakOff(hand)
    },
    /** Answers why the act is impossible, if it is. What goes wrong in a hand makes it void. */
    play: (seat: SeatRecord, wanted: Act) =>
      act(seat, wanted).catch((error) => {
        voidHand(error)
        return null
      }),
  }
}
