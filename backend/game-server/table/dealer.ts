import type { ActionType } from '../../../src/poker/protocol.ts'
import type { SeatRecord, TableRecord } from '../records.ts'
import { STRADDLE } from '../rules/blinds.ts'
import { type Act, answer, canRunTwice, goOn, type Hand, optionsOf, runOut } from '../rules/hand.ts'
import { actForAbsent, isReady, timeBankOf } from './dealing.ts'
import { endHand } from './end-hand.ts'
import type { Client, Floor } from './floor.ts'
import type { Means } from './means.ts'
import { newHand } from './new-hand.ts'
import { DEAL_MS, PRE_DEAL_MS, type Step } from './pace.ts'
import type { Seats } from './seats.ts'
import type { createTournamentNews } from './tournament-news.ts'
import { type SeenHand, turnNow } from './view.ts'
import { createVotes, GRACE_MS } from './votes.ts'

const VOID_PAUSE_MS = 3000
/** For a bot that nobody plays for any more, and for an entrant who hasn't turned up yet. */
const ABANDONED_SECONDS = 3
const VOID = 'Раздача отменена из-за сбоя на сервере. Ставки вернулись к игрокам'

export type Dealer = ReturnType<typeof createDealer>

/** Deals one hand after the other, for as long as there are players, and sees to it that everybody acts in time. */
export function createDealer(
  floor: Floor,
  { records, clock, draw, handEnded }: Means,
  seats: Seats,
  news: ReturnType<typeof createTournamentNews>,
) {
  const { scene, clients, plan, planNothing, seatAt, look, tellAll, notify } = floor
  const votes = createVotes(floor, clock, voidHand)
  /** Who wants to put in a straddle in the next hand. */
  const straddlers = new Set<string>()
  let sinceBombPot = 0
  /** The database let no hand begin though there are players: until something changes it won't. */
  let isHalted = false
  /** Nothing is waited for but the end of a break, which may come sooner. */
  let isResting = false
  /** The hand in which an earlier server was cut off. It counts as being played until the next one is opened. */
  const cutHand = scene.record.current_hand_id
  let turns = Math.floor(clock.now() / 1000)
  let isClosing = false
  const planNext = (ms: number, work: () => unknown) => plan(ms, work, voidHand)

  const readySeats = () => scene.record.seats.filter((seat) => isReady(seat, scene.record))
  const hasCompany = () =>
    !!scene.record.tournament || floor.isSeen() || readySeats().some(({ isBot }) => !isBot)
  const canDeal = () => hasCompany() && readySeats().length > 1

  const isAbandoned = ({ isBot, playerId, notes }: SeatRecord) =>
    scene.away.has(playerId) && (isBot || (!!scene.record.tournament && !notes.hasCome))

  async function deal() {
    planNothing()
    isResting = false
    if (isClosing) return floor.stop()
    const isCutOpen = !!cutHand && scene.record.current_hand_id === cutHand
    if (!hasCompany() && !isCutOpen) {
      scene.hand = null
      return seats.readAgain()
    }
    const { bomb_pot_enabled, bomb_pot_interval } = scene.record
    if (!bomb_pot_enabled || !canDeal() || ++sinceBombPot <= bomb_pot_interval) return begin()
    sinceBombPot = 0
    scene.hand = null
    tellAll((state) => ({ type: 'table_state', state }))
    const players = readySeats().map(({ playerId }) => playerId)
    votes.ask('bomb_pot', players, (isAccepted) => begin(isAccepted ? players : []))
  }

  async function begin(bombers: readonly string[] = []) {
    const record = await records.openHand(scene.record.id)
    if (!record) return seats.end()
    Object.assign(scene, { hand: null, turn: null })
    seats.take(record)
    if (!record.current_hand_id) return rest(record.tournament)
    isHalted = false
    news.endBreak()
    const [hand, dealt] = newHand(record.current_hand_id, record, { straddlers, bombers, draw }, clock.now())
    straddlers.clear()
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
      collectBets(dealt.seats.map(({ seat, total }) => ({ seat, bet: total })))
      openStreet(hand, dealt)
    }
    await giveTurn(hand)
  }

  function rest(tournament: TableRecord['tournament']) {
    tellAll((state) => ({ type: 'table_state', state }))
    const until = tournament?.dealsAt ?? 0
    isResting = until > clock.now()
    isHalted = !isResting && canDeal()
    if (isResting && tournament?.status === 'break') news.announceBreak('break_started', until)
    else news.endBreak()
    if (isResting) planNext(until - clock.now(), deal)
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
    planNext(seconds * 1000 + GRACE_MS, runOutOfTime)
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
    tellAct(seat, wanted, after)
    if (after.toAct === null) {
      collectBets(after.seats)
      const next = goOn(after)
      if (next !== after) openStreet(hand, next)
      else hand.played = { ...after, currentBet: 0, seats: after.seats.map((one) => ({ ...one, bet: 0 })) }
    }
    await giveTurn(hand)
    return null
  }

  function tellAct({ playerId, seat }: SeatRecord, wanted: Act, { seats, phase }: Hand) {
    const player = seats.find((one) => one.seat === seat)
    const isLast = player?.stack === 0 && wanted.kind !== 'fold' && wanted.kind !== 'check'
    const actionType: ActionType = isLast ? 'allin' : wanted.kind
    const amount = player?.bet ?? 0
    scene.hand?.deeds.push({
      player_id: playerId,
      seat_number: seat,
      phase,
      action_type: actionType === 'allin' ? 'all-in' : actionType,
      amount,
    })
    tellAll((state) => ({ type: 'player_action', playerId, actionType, amount, state }))
  }

  function collectBets(seats: readonly { seat: number; bet: number }[]) {
    const bets = seats
      .filter(({ bet }) => bet)
      .map(({ seat, bet }) => ({ playerId: seatAt(seat)?.playerId ?? '', seatNumber: seat, amount: bet }))
    const isBombPot = !!scene.hand?.setup.bombPot && !scene.hand.deeds.length
    if (bets.length)
      tellAll(() => ({ type: 'bets_collected', bets, isBombPot, collectionDelay: 500, staggerDelay: 80 }))
  }

  async function finish(played: Hand) {
    const { run_it_twice_enabled, table_type } = scene.record
    if (!run_it_twice_enabled || table_type !== 'cash' || !canRunTwice(played))
      return settleHand(runOut(played))
    const players = played.seats.flatMap(({ seat, isFolded }) =>
      isFolded ? [] : (seatAt(seat)?.playerId ?? []),
    )
    votes.ask('run_it_twice', players, (isAccepted) => settleHand(runOut(played, isAccepted ? 2 : 1)))
  }

  async function settleHand(final: Hand) {
    const { hand, record } = scene
    if (!hand) return
    const ending = await endHand(records, record, hand, final)
    if (!ending) return voidHand()
    handEnded?.()
    show(ending.steps, () => {
      floor.closeExpired()
      planNext(ending.pauseMs, deal)
    })
  }

  function show([step, ...rest]: Step[], done: () => void) {
    if (!step) return done()
    planNext(step.afterMs, () => {
      scene.hand = step.hand
      for (const told of step.told) tellAll(told)
      show(rest, done)
    })
  }

  function voidHand(fault?: unknown) {
    if (fault)
      console.error(
        `[Game server] table ${scene.record.id}, hand ${scene.hand?.id}:`,
        fault,
        scene.hand?.deeds,
      )
    if (scene.hand) for (const client of clients) notify(client, VOID)
    votes.forget()
    Object.assign(scene, { hand: null, turn: null })
    planNext(VOID_PAUSE_MS, deal)
  }

  return {
    votes,
    straddlers,
    /** Answers why the act is impossible, if it is. What goes wrong in a hand makes it void. */
    play: (seat: SeatRecord, wanted: Act) =>
      play(seat, wanted).catch((error) => {
        voidHand(error)
        return null
      }),
    tellTurn,
    /** What others at the table have been told already. */
    tellNews(client: Client) {
      votes.tell(client)
      news.tellBreak(client)
      const bombPot = scene.hand?.setup.bombPot
      if (bombPot) client.tell({ type: 'bomb_pot_triggered', ...bombPot })
    },
    /** Lets the next hand begin now, unless one is played or voted on. */
    dealNow: () => floor.enqueue(() => scene.hand || votes.isOpen() || deal(), voidHand),
    /** Lets a hand begin soon, if there can be one. */
    wake(hasChanged = false) {
      if (hasChanged) isHalted = false
      if (isHalted || scene.hand || isClosing || (floor.isWaiting() && !(hasChanged && isResting))) return
      if (hasChanged || canDeal())
        planNext(hasChanged ? 0 : scene.record.auto_start_delay_seconds * 1000, deal)
    },
    /** Answers when the hand in play has ended. */
    close() {
      floor.enqueue(() => {
        isClosing = true
        if (!scene.hand) floor.stop()
      })
      return floor.untilStopped
    },
  }
}
