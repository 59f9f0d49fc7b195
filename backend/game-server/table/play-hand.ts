import type { ActionType } from '../../../src/poker/protocol.ts'
import type { SeatRecord } from '../records.ts'
import { STRADDLE } from '../rules/blinds.ts'
import { type Act, answer, canRunTwice, goOn, type Hand, optionsOf, runOut } from '../rules/hand.ts'
import { actForAbsent, timeBankOf } from './dealing.ts'
import { endHand } from './end-hand.ts'
import type { Client, Floor } from './floor.ts'
import type { Means } from './means.ts'
import { DEAL_MS, PRE_DEAL_MS, type Step } from './pace.ts'
import type { Seats } from './seats.ts'
import { chipsOf, type SeenHand, turnNow } from './view.ts'
import { GRACE_MS, type Votes } from './votes.ts'

/** For a bot that nobody plays for any more, and for an entrant who hasn't turned up yet. */
const ABANDONED_SECONDS = 3

/** What follows a hand. */
interface Dealer {
  dealLater(ms: number): void
  voidHand(fault?: unknown): void
}

/** Plays a hand from its first bet to the last card that is shown, and sees to it that everybody acts in time. */
export function createPlay(
  floor: Floor,
  { records, clock, handEnded }: Means,
  seats: Seats,
  votes: Votes,
  { dealLater, voidHand }: Dealer,
) {
  const { scene, clients, planNothing, seatAt, look, tellAll } = floor
  const plan = (ms: number, work: () => unknown) => floor.plan(ms, work, voidHand)
  let turns = Math.floor(clock.now() / 1000)

  const isAbandoned = ({ isBot, playerId, notes }: SeatRecord) =>
    scene.away.has(playerId) && (isBot || (!!scene.record.tournament && !notes.hasCome))

  async function begin(hand: SeenHand, dealt: Hand) {
    scene.hand = hand
    tellAll((state) => ({ type: 'hand_started', state }))
    for (const client of clients) {
      const { myCards, mySeat } = look(client)
      if (mySeat !== null && myCards.length)
        client.tell({ type: 'cards_dealt', cards: myCards, seatNumber: mySeat })
    }
    const { bombPot, straddles = [], button, bigBlindAmount } = hand.setup
    for (const number of straddles) {
      const playerName = seatAt(number)?.name ?? ''
      const amount = STRADDLE * bigBlindAmount
      tellAll(() => ({ type: 'straddle_posted', playerName, amount, isMississippi: number === button }))
    }
    if (bombPot) {
      tellAll(() => ({ type: 'bomb_pot_triggered', ...bombPot }))
      const bets = dealt.seats.map(({ seat, total }) => ({ seat, bet: total }))
      tellCollected(bets, true)
      openStreet(hand, dealt)
    }
    await giveTurn(hand)
  }

  function openStreet(hand: SeenHand, next: Hand) {
    hand.played = next
    tellAll((state) => ({
      type: 'phase_change',
      phase: next.phase,
      preDealDelay: PRE_DEAL_MS,
      dealDelay: DEAL_MS,
      state,
    }))
  }

  async function giveTurn({ played }: SeenHand) {
    const seat = played.toAct === null ? undefined : seatAt(played.toAct)
    if (!seat) return finish(played)
    beginTurn(seat, isAbandoned(seat) ? ABANDONED_SECONDS : scene.record.action_time_seconds, false)
    if (seats.leaving.has(seat.playerId)) {
      await play(seat, { kind: 'fold' })
      return
    }
    if (scene.record.tournament && seat.isOut) {
      await play(seat, actForAbsent(played, scene.record.seats), seat.notes.missedTurns)
      return
    }
    for (const client of clients) tellTurn(client)
  }

  function tellTurn(client: Client) {
    const turn = turnNow(scene, clock.now())
    if (turn) client.tell(turn)
  }

  function beginTurn({ seat }: SeatRecord, seconds: number, isTimeBank: boolean) {
    const number = isTimeBank ? turns : ++turns
    scene.turn = { seat, number, startedAt: clock.now(), seconds, isTimeBank }
    plan(seconds * 1000 + GRACE_MS, runOutOfTime)
  }

  async function runOutOfTime() {
    const { hand, turn } = scene
    const seat = turn && seatAt(turn.seat)
    if (!hand || !seat) return
    const { playerId } = seat
    const left = timeBankOf(seat, scene.record)
    if (!turn.isTimeBank && left > 0 && !isAbandoned(seat)) {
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
    await play(seat, { kind: optionsOf(hand.played)?.canCheck ? 'check' : 'fold' }, missedTurns)
  }

  async function play(seat: SeatRecord, wanted: Act, missedTurns = 0): Promise<string | null> {
    const { hand, turn, record } = scene
    if (!hand || !turn) return 'Сейчас не ваш ход'
    const after = answer(hand.played, seat.seat, wanted)
    if (typeof after === 'string') return after
    planNothing()
    scene.turn = null
    const used = turn.isTimeBank ? Math.ceil((clock.now() - turn.startedAt) / 1000) : 0
    seat.notes = { ...seat.notes, missedTurns, timeBank: Math.max(0, timeBankOf(seat, record) - used) }
    hand.played = after
    tellAct(hand, seat, wanted)
    if (after.toAct === null) {
      tellCollected(after.seats.map((player) => ({ seat: player.seat, bet: chipsOf(hand, player).bet })))
      const next = goOn(after)
      if (next.phase === after.phase) hand.played = next
      else openStreet(hand, next)
    }
    await giveTurn(hand)
    return null
  }

  function tellAct({ deeds, played }: SeenHand, { playerId, seat }: SeatRecord, { kind }: Act) {
    const player = played.seats.find((one) => one.seat === seat)
    const isAllIn = player?.stack === 0 && kind !== 'fold' && kind !== 'check'
    const actionType: ActionType = isAllIn ? 'allin' : kind
    const amount = player?.bet ?? 0
    deeds.push({
      player_id: playerId,
      seat_number: seat,
      phase: played.phase,
      action_type: actionType === 'allin' ? 'all-in' : actionType,
      amount,
    })
    tellAll((state) => ({ type: 'player_action', playerId, actionType, amount, state }))
  }

  function tellCollected(seats: readonly { seat: number; bet: number }[], isBombPot = false) {
    const bets = seats
      .filter(({ bet }) => bet)
      .map(({ seat, bet }) => ({ playerId: seatAt(seat)?.playerId ?? '', seatNumber: seat, amount: bet }))
    if (bets.length)
      tellAll(() => ({ type: 'bets_collected', bets, isBombPot, collectionDelay: 500, staggerDelay: 80 }))
  }

  async function finish(played: Hand) {
    const { run_it_twice_enabled, table_type } = scene.record
    if (!run_it_twice_enabled || table_type !== 'cash' || !canRunTwice(played)) return settle(runOut(played))
    const players = played.seats.flatMap(({ seat, isFolded }) =>
      isFolded ? [] : (seatAt(seat)?.playerId ?? []),
    )
    votes.ask('run_it_twice', players, (isAccepted) => settle(runOut(played, isAccepted ? 2 : 1)))
  }

  async function settle(final: Hand) {
    const { hand, record } = scene
    if (!hand) return
    const ending = await endHand(records, record, hand, final)
    if (!ending) return voidHand()
    handEnded?.()
    show(ending.steps, () => {
      floor.closeExpired()
      dealLater(ending.pauseMs)
    })
  }

  function show([step, ...rest]: Step[], done: () => void) {
    if (!step) return done()
    plan(step.afterMs, () => {
      scene.hand = step.hand
      for (const told of step.told) tellAll(told)
      show(rest, done)
    })
  }

  return {
    begin,
    tellTurn,
    /** Answers why the act is impossible, if it is. What goes wrong in a hand makes it void. */
    play: (seat: SeatRecord, wanted: Act) =>
      play(seat, wanted).catch((error) => {
        voidHand(error)
        return null
      }),
  }
}
