/*
 * Runs one poker table: who watches and sits, whose turn it is, how a hand is dealt, played,
 * stored and shown. Clients' messages, timers and wake-ups all go through `enqueue`, and whatever
 * lies in the future waits behind `plan`, which holds one timer at a time. A hand goes from `deal`
 * to `begin`, then round through `goOn` and `play` until nobody is to act, then through `finish`,
 * `settleHand` and `show` back to `deal`. `scene` is the state they share, and each client's
 * snapshot is made from it. A failure in the queue ends in `voidHand`.
 */
import type { Tables } from '../../src/core/backend/database.types.ts'
import { type Card, DECK_SIZE } from '../../src/poker/cards/codes.ts'
import {
  type ActionType,
  CLOSED_FOR_GOOD,
  type ClientMessages,
  type ServerMessage,
  TOKEN_EXPIRED,
} from '../../src/poker/protocol.ts'
import { subscribeAsBot } from './bots.ts'
import type { Clock } from './clock.ts'
import { isGone, isReady, noteDeal, setUp, timeBankOf } from './dealing.ts'
import { type Deed, recordOf, updateOf } from './hand-record.ts'
import type { Incoming, Known } from './incoming.ts'
import { DEAL_MS, PRE_DEAL_MS, type Step, showEnd, type Told } from './pace.ts'
import type { Records, SeatRecord, TableRecord } from './records.ts'
import { STRADDLE } from './rules/blinds.ts'
import {
  type Act,
  act,
  canRunTwice,
  dealHand,
  type Hand,
  optionsOf,
  pullIntoRange,
  runOut,
  settle,
} from './rules/hand.ts'
import { readSettings, settingsOf } from './settings.ts'
import { noteOf, type Scene, type SeenHand, snapshotFor, turnNow } from './view.ts'

/** Somebody who looks at a table, from a seat or from outside. */
export interface Client {
  /**
   * Null for somebody without an account, who may watch but is refused a seat.
   */
  playerId: string | null
  isAdmin: boolean
  /** When his token runs out. */
  expiresAt: number
  /** Can't be asked again: what it wants is pulled into what is possible. */
  isBot?: boolean
  /** This server plays it, for the company of others. */
  isHouse?: boolean
  tell(message: ServerMessage): void
  close(code: number, reason: string): void
}

/** What a table keeps outside of itself. */
export type TableRecords = Pick<
  Records,
  'read' | 'seat' | 'leave' | 'openHand' | 'closeHand' | 'noteSeats' | 'change' | 'findSeat'
>

export interface Means {
  records: TableRecords
  clock: Clock
  /** A whole number below the given one, which nobody can foresee. */
  draw(below: number): number
  /** Counts the hands that were played to their end. */
  handEnded?(): void
}

export interface Table {
  enter(client: Client): void
  leave(client: Client): void
  hear(client: Client, message: Incoming): void
  /** Is called now and then, and when the database has something new about the table. */
  wake(hasChanged?: boolean, restsUntil?: number | null): void
  /** Nobody is there. */
  isEmpty(): boolean
  /** A hand is played, or somebody is there who waits for one. */
  isBusy(): boolean
  /** Who is connected, and where the hand in play stands. */
  report(): { people: number; hand: Partial<Tables<'poker_hands'>> | null }
  /** Lets the hand in play end, and answers when that is done. */
  close(): Promise<void>
}

/** A tap that left in time counts, however long it was on its way. */
const GRACE_MS = 800
const RESTARTING = 1012
const FOLDED_PAUSE_MS = 1500
const VOID_PAUSE_MS = 3000
const SHOWDOWN_PAUSE_MS = 2500
const VOTE_SECONDS = 10
const VOID = 'Раздача отменена, фишки возвращены'

/** Everything that happens at a table stands in one queue, so nothing happens in the middle of anything else. */
export function createTable(first: TableRecord, { records, clock, draw, handEnded }: Means): Table {
  const { id } = first
  /** Its last hand was lost with the server that dealt it. */
  let wasCut = first.current_hand_id !== null
  const clients = new Set<Client>()
  /** Until they come, those who sit here are expected. */
  const away = new Set(first.seats.map(({ playerId }) => playerId))
  /** Players who leave after this hand and act no more. */
  const leaving = new Set<string>()
  // Snapshots and turn messages are made from this one object. `take` replaces its record, while
  // seats and `away` are changed in place, so both show in the next snapshot without being passed
  // on.
  const scene: Scene = { record: first, hand: null, turn: null, away }
  /** Who wants to put in a straddle in the next hand. */
  const straddlers = new Set<string>()
  const spokeAt = new Map<string, number>()
  // `open` holds those who have not answered yet: the vote passes once it is empty. Null while
  // nothing is asked.
  let vote: { kind: string; open: Set<string>; end(isAccepted: boolean): unknown } | null = null
  let sinceBombPot = 0
  /** The database let no hand begin though there are players: until something changes it won't. */
  let isHalted = false
  // Keeps a break from being announced twice: `wake` may tell of it during a hand, and `rest` then
  // finds it told. The next hand that begins clears it.
  let isResting = false
  let deeds: Deed[] = []
  // The number lets `action` drop a tap that was meant for an earlier turn. Counting on from the
  // clock's seconds instead of 0 keeps a table that is created anew from giving out numbers that
  // clients may still hold, as long as it had less than one turn a second.
  let turns = Math.floor(clock.now() / 1000)
  let queue = Promise.resolve()
  let isClosing = false
  // Does nothing until somebody calls `close`, which puts the end of its promise here.
  let closed = () => {}

  // The second `then` turns a failure into a void hand and leaves the queue fulfilled; without it
  // one error would keep all later work from running. Work that calls this from inside the queue
  // gets its new work done after itself, so it can't wait for the result.
  const enqueue = (work: () => unknown) => {
    queue = queue.then(work).then(() => {}, voidHand)
  }

  /** The one thing that the table waits for: the end of a turn, the next card, the next hand. */
  let cancel: (() => void) | null = null
  // Whatever was planned before is dropped, so a caller must not plan while something else still
  // has to happen, such as the end of a vote.
  function plan(ms: number, work: () => unknown) {
    cancel?.()
    // The timer may have run out and its work may already stand in the queue when the plan is
    // cancelled, as when a tap is played just ahead of the time-out. Stopping the clock is too
    // late then, and this flag drops the work.
    let isDue = true
    const stop = clock.after(ms, () =>
      enqueue(() => {
        if (!isDue) return
        // Cleared before the work begins, so that `cancel` is null while nothing is waited for;
        // `wake` relies on that.
        cancel = null
        return work()
      }),
    )
    cancel = () => {
      isDue = false
      stop()
    }
  }

  function planNothing() {
    cancel?.()
    cancel = null
  }

  const seatOf = (playerId: string | null) => scene.record.seats.find((seat) => seat.playerId === playerId)
  const seatAt = (number: number) => scene.record.seats.find(({ seat }) => seat === number)
  const look = (client: Client) => snapshotFor(client.playerId, scene, clock.now())
  const tell = (client: Client, told: Told) => client.tell(told(look(client)))
  // Takes a function instead of a message because each client gets a snapshot of his own.
  const tellAll = (told: Told) => {
    for (const client of clients) tell(client, told)
  }
  const refuse = (client: Client, error: string) => client.tell({ type: 'error', error, message: error })

  /** The table as the database has it by now; whoever is missing has left. */
  function take(record: TableRecord) {
    const before = scene.record
    const gone = before.seats.filter(
      ({ playerId }) => !record.seats.some((seat) => seat.playerId === playerId),
    )
    // Replaced before anybody is told, so that the state sent with `player_left` no longer has the
    // player in it.
    scene.record = record
    for (const { playerId } of gone) {
      leaving.delete(playerId)
      away.delete(playerId)
      tellAll((state) => ({ type: 'player_left', playerId, state }))
      if (record.tournament) tellWhereTo(playerId, record.tournament.id)
    }
    for (const { playerId, stack, rebuyUntil } of record.seats) {
      const timeoutSeconds = Math.round(((rebuyUntil ?? 0) - clock.now()) / 1000)
      const isKnown = before.seats.some(
        (seat) => seat.playerId === playerId && seat.rebuyUntil === rebuyUntil,
      )
      const tournamentId = record.tournament?.id
      // Offered once for each deadline: reading the table again finds the same `rebuyUntil` and
      // stays silent. A missing deadline counts as 0, which gives a negative time and no offer.
      if (tournamentId && !stack && !isKnown && timeoutSeconds > 0)
        tellAll(() => ({ type: 'rebuy_available', playerId, tournamentId, timeoutSeconds }))
    }
  }

  /** Whoever is no longer at a tournament's table sits at another one, or is out. */
  function tellWhereTo(playerId: string, tournamentId: string) {
    // Not waited for: the hand goes on while the database answers, and a failure is only logged
    // instead of making the hand void.
    records
      .findSeat(tournamentId, playerId)
      .then(({ table_id: newTableId, seat_number: newSeat }) =>
        tellAll(() =>
          newTableId && newSeat !== null
            ? { type: 'player_moved', playerId, newTableId, newSeat, tournamentId }
            : { type: 'player_eliminated', playerId, data: { playerId } },
        ),
      )
      .catch((error) => console.warn('[Game server]', error))
  }

  /** A break begins for all tables of a tournament together, after the hands that are being played. */
  function tellBreak(event: 'break_starting' | 'break_started' | 'break_ended', until: number) {
    const { tournament } = scene.record
    if (!tournament) return
    const { id: tournamentId, name: tournamentName } = tournament
    // `break_ended` comes with 0 as its time, which would give a negative duration.
    const durationSeconds = Math.max(0, Math.round((until - clock.now()) / 1000))
    const durationMinutes = Math.round(durationSeconds / 60)
    const times = { durationMinutes, durationSeconds }
    tellAll(() => ({ type: 'tournament_break', event, tournamentId, tournamentName, ...times }))
  }

  /** What is remembered of the seats counts, not what was stored before this hand. */
  async function readAgain() {
    const record = await records.read(id)
    if (!record) return end()
    for (const seat of record.seats) {
      // Somebody who has just sat down isn't remembered yet, so what was read stands for him.
      // Stacks are taken from the database in either case.
      const { isOut, notes } = seatOf(seat.playerId) ?? seat
      Object.assign(seat, { isOut, notes })
    }
    take(record)
  }

  const store = (seat: SeatRecord) => records.noteSeats(id, [updateOf(seat)])

  /** All of them have to agree, and soon. */
  function ask(kind: 'bomb_pot' | 'run_it_twice', players: string[], end: (isAccepted: boolean) => unknown) {
    // The vote uses the same single timer as turns and pauses, so play stands still until `decide`
    // hands the verdict to `end`. Silence counts as a refusal.
    vote = { kind, open: new Set(players), end }
    tellAll(() => ({ type: `${kind}_proposal`, players, timeoutSeconds: VOTE_SECONDS }))
    plan(VOTE_SECONDS * 1000 + GRACE_MS, () => decide(false))
  }

  function decide(isAccepted: boolean) {
    if (!vote) return
    const { kind, end } = vote
    // Cleared before `end` runs, because `end` can lead to the next vote: a bomb pot that begins
    // with everybody all-in may go straight on to ask about running it twice.
    vote = null
    planNothing()
    const type = `${kind as 'bomb_pot'}_${isAccepted ? 'confirmed' : 'declined'}` as const
    tellAll(() => ({ type }))
    return end(isAccepted)
  }

  function answer(kind: string, { playerId }: Client, isAccepted: boolean) {
    // `delete` answers false for somebody who wasn't asked or has already answered, so a second
    // vote changes nothing.
    if (vote?.kind !== kind || !playerId || !vote.open.delete(playerId)) return
    // One refusal decides at once, an agreement only when it is the last. The decision is queued
    // instead of made here: `hear` would catch a failure and tell only the voter, while in the
    // queue it makes the hand void.
    if (!isAccepted || !vote.open.size) enqueue(() => decide(isAccepted))
  }

  // A hand

  const isSeen = () => [...clients].some(({ isHouse }) => !isHouse)
  const readySeats = () => scene.record.seats.filter((seat) => isReady(seat, scene.record))
  // A tournament is played even if nobody looks. A cash table needs a client that this server
  // doesn't play itself, or a ready player who is no bot.
  const hasCompany = () => !!scene.record.tournament || isSeen() || readySeats().some(({ isBot }) => !isBot)
  const canDeal = () => hasCompany() && readySeats().length > 1

  function wake() {
    // `cancel` is also set during a vote, a break and the pause after a hand, so no second hand is
    // planned over any of them.
    if (!isHalted && !scene.hand && !cancel && canDeal() && !isClosing)
      plan(scene.record.auto_start_delay_seconds * 1000, deal)
  }

  async function deal() {
    planNothing()
    // A finished hand stays in the scene until its pause is over and this runs; whoever waits for
    // the table to close is answered here.
    if (isClosing) return closed()
    if (!hasCompany()) {
      scene.hand = null
      return readAgain()
    }
    const { bomb_pot_enabled, bomb_pot_interval } = scene.record
    // Counts only hands that could have been bomb pots. With an interval of 3, the counts 1, 2 and
    // 3 are dealt as usual and the fourth hand is put to the vote; the count then starts again,
    // whatever the answer.
    if (!bomb_pot_enabled || !canDeal() || ++sinceBombPot <= bomb_pot_interval) return begin(false)
    sinceBombPot = 0
    scene.hand = null
    tellAll((state) => ({ type: 'table_state', state }))
    const players = readySeats().map(({ playerId }) => playerId)
    ask('bomb_pot', players, begin)
  }

  async function begin(isBombPot: boolean) {
    // The database decides. No record means that the table is no longer played here; a record
    // without a hand means that none may begin now, which leads to `rest`.
    const record = await records.openHand(id)
    if (!record) return end()
    Object.assign(scene, { hand: null, turn: null })
    take(record)
    if (!record.current_hand_id) return rest(record.tournament)
    isHalted = false
    wasCut = false
    if (isResting) tellBreak('break_ended', 0)
    isResting = false
    // Reads the wishes for a straddle before the next line clears them: each counts for one hand.
    const setup = setUp(record, { straddlers, isBombPot, draw })
    straddlers.clear()
    deeds = []
    for (const seat of record.seats) seat.notes = noteDeal(seat, record, setup, clock.now())
    const state = dealHand({ ...setup, deck: shuffle(draw) })
    // Shown as preflop with an empty board at first, although a bomb pot may already have its flop
    // in `state`. The real state is put in below, after the cards and straddles have been
    // announced, and `turnStreet` then shows the board.
    const hand: SeenHand = {
      id: record.current_hand_id,
      setup,
      state: { ...state, phase: 'preflop', board: [] },
      phase: 'preflop',
      board: [],
      secondBoard: [],
      shown: [],
      paid: null,
      isRaised: false,
    }
    scene.hand = hand
    tellAll((state) => ({ type: 'hand_started', state }))
    // Cards go to each player alone. Somebody without a seat or without cards in this hand gets no
    // such message.
    for (const client of clients) {
      const { myCards, mySeat } = look(client)
      if (mySeat !== null && myCards.length)
        client.tell({ type: 'cards_dealt', cards: myCards, seatNumber: mySeat })
    }
    const { bombPot, straddles = [], button, bigBlindAmount } = setup
    for (const number of straddles) {
      const playerName = seatAt(number)?.name ?? ''
      const amount = STRADDLE * bigBlindAmount
      tellAll(() => ({ type: 'straddle_posted', playerName, amount, isMississippi: number === button }))
    }
    hand.state = state
    if (bombPot) {
      tellAll(() => ({ type: 'bomb_pot_triggered', ...bombPot }))
      collectBets(state.seats.map(({ seat, total }) => ({ seat, bet: total })))
      turnStreet(hand, state)
    }
    await goOn(state)
  }

  function rest(tournament: TableRecord['tournament']) {
    tellAll((state) => ({ type: 'table_state', state }))
    const until = tournament?.dealsAt ?? 0
    // Players are ready and no time is given, yet the database refused a hand: trying again would
    // get the same answer. `wake` lifts this when something has changed.
    isHalted = until <= clock.now() && canDeal()
    if (until <= clock.now()) return
    if (tournament?.status === 'break' && !isResting) tellBreak('break_started', until)
    isResting = tournament?.status === 'break'
    plan(until - clock.now(), deal)
  }

  function turnStreet(hand: SeenHand, { phase, board, secondBoard }: Hand) {
    Object.assign(hand, { phase, board, secondBoard: secondBoard ?? [] })
    tellAll((state) => ({
      type: 'phase_change',
      phase,
      preDealDelay: PRE_DEAL_MS,
      dealDelay: DEAL_MS,
      state,
    }))
  }

  async function goOn(state: Hand) {
    const seat = state.turn === null ? undefined : seatAt(state.turn)
    if (!seat) return finish(state)
    // Comes before the acts for those who are leaving or absent, because `play` refuses whatever
    // comes without a turn.
    beginTurn(seat, scene.record.action_time_seconds, false)
    if (leaving.has(seat.playerId)) {
      await play(seat, { kind: 'fold' })
      return
    }
    if (scene.record.tournament && seat.isOut) {
      // The count of missed turns is passed on, since `play` sets it back to 0 otherwise, as it
      // should for somebody who acts himself.
      await play(seat, actForAbsent(state, scene.record.seats), seat.notes.missedTurns)
      return
    }
    for (const client of clients) tellTurn(client)
  }

  function tellTurn(client: Client) {
    const turn = turnNow(scene, clock.now())
    if (turn) client.tell(turn)
  }

  /** Whoever comes in the middle of a turn learns how long it still takes. A bot would act a second time. */
  function tellTable(client: Client, told: Told) {
    tell(client, told)
    if (!client.isBot) tellTurn(client)
  }

  function beginTurn({ seat }: SeatRecord, seconds: number, isTimeBank: boolean) {
    // The time bank prolongs the same turn and keeps its number, so a tap sent just before the
    // change still counts.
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
    // The bank is opened once in a turn, for at most the table's `time_bank_seconds`. When that
    // runs out too, the turn counts as missed.
    if (!turn.isTimeBank && left > 0) {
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
    // The second missed turn in a row sits the player out: the first makes the count 1, the next
    // makes it 2. An act of his own in between sets it back to 0.
    if (missedTurns > 1) await sitOut(seat)
    await play(seat, { kind: optionsOf(hand.state)?.canCheck ? 'check' : 'fold' }, missedTurns)
  }

  /** Answers why the act is impossible, if it is. */
  async function play(seat: SeatRecord, wanted: Act, missedTurns = 0): Promise<string | null> {
    const { hand, turn, record } = scene
    if (!hand || !turn) return 'Сейчас не ваш ход'
    const before = hand.state
    const after = act(before, seat.seat, wanted)
    // A refused act leaves everything as it was, the running timer included, so the player can try
    // again in the time he has left.
    if (typeof after === 'string') return after
    planNothing()
    scene.turn = null
    // Only time from the bank is charged, in whole seconds begun: 3.2 seconds cost 4.
    const used = turn.isTimeBank ? Math.ceil((clock.now() - turn.startedAt) / 1000) : 0
    seat.notes = { ...seat.notes, missedTurns, timeBank: Math.max(0, timeBankOf(seat, record) - used) }
    // An act is shown in steps. First the chips lie in front of the player on the old street, then
    // the bets are gathered, and only then does the new street appear; `after` alone would jump
    // over the first two.
    hand.state = keepStreet(before, after)
    // Stays true once anybody has raised before the flop. A call doesn't count, as it leaves
    // `currentBet` where it was.
    hand.isRaised ||= before.phase === 'preflop' && hand.state.currentBet > before.currentBet
    tellAct(seat, wanted, hand.state)
    if (after.turn !== null && after.phase === before.phase) {
      hand.state = after
      await goOn(after)
      return null
    }
    collectBets(hand.state.seats)
    hand.state = { ...after, seats: after.seats.map((player) => ({ ...player, bet: 0 })) }
    if (after.phase !== before.phase) turnStreet(hand, after)
    await goOn(hand.state)
    return null
  }

  function tellAct({ playerId, seat }: SeatRecord, wanted: Act, { seats, phase }: Hand) {
    const player = seats.find((one) => one.seat === seat)
    // A call, bet or raise that takes the last chip is told as an all-in, whatever was asked for.
    // The amount told is all that the player has bet on this street, not what this act added.
    const isLast = player?.stack === 0 && wanted.kind !== 'fold' && wanted.kind !== 'check'
    const actionType: ActionType = isLast ? 'allin' : wanted.kind
    const amount = player?.bet ?? 0
    deeds.push({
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
    // No act has been noted yet, so these are the chips that everybody put in at the start; bets
    // gathered later in the same hand are ordinary ones.
    const isBombPot = !!scene.hand?.setup.bombPot && !deeds.length
    if (bets.length)
      tellAll(() => ({ type: 'bets_collected', bets, isBombPot, collectionDelay: 500, staggerDelay: 80 }))
  }

  async function finish(state: Hand) {
    const { run_it_twice_enabled, table_type } = scene.record
    if (!run_it_twice_enabled || table_type !== 'cash' || !canRunTwice(state))
      return settleHand(runOut(state))
    const players = state.seats.flatMap(({ seat, isFolded }) =>
      isFolded ? [] : (seatAt(seat)?.playerId ?? []),
    )
    ask('run_it_twice', players, (isAccepted) => settleHand(runOut(state, isAccepted ? 2 : 1)))
  }

  /** The result is stored before anybody sees it: whoever pulls a plug now changes nothing. */
  async function settleHand(final: Hand) {
    const { hand, record } = scene
    if (!hand) return
    const percent = record.table_type === 'cash' ? record.rake_percent : 0
    const outcome = settle(final, { percent, cap: record.rake_cap })
    const { seats } = record
    // Made before the hand is stored, because the time that showing it takes is stored with it.
    // Nothing is told until `show` runs.
    const steps = showEnd(hand, { seats, final, outcome })
    const shown_ms = steps.reduce((sum, { afterMs }) => sum + afterMs, 0)
    const next = await records.closeHand(hand.id, {
      ...recordOf({ record, setup: hand.setup, deeds, seats, final, outcome }),
      shown_ms,
    })
    if (!next) return voidHand()
    handEnded?.()
    // The stacks come from the database's answer instead of being added up here; whoever is
    // missing from it gets 0.
    for (const seat of seats)
      seat.stack = next.seats.find(({ playerId }) => playerId === seat.playerId)?.stack ?? 0
    // With a delay of 1 second the cards of a showdown still lie open for 2.5; a delay of 5
    // seconds is kept as it is.
    const pause = Math.max(SHOWDOWN_PAUSE_MS, record.auto_start_delay_seconds * 1000)
    show(steps, () => plan(outcome.isUncontested ? FOLDED_PAUSE_MS : pause, deal))
  }

  // Plans one step at a time, each from within the one before. All use the single timer, so `end`
  // or `voidHand` stops the rest by replacing or dropping the plan.
  function show([step, ...rest]: Step[], done: () => void) {
    if (!step) return done()
    plan(step.afterMs, () => {
      scene.hand = step.hand
      for (const told of step.told) tellAll(told)
      show(rest, done)
    })
  }

  // Reached with a fault from the queue, and without one when `closeHand` gives no result. Drops
  // the hand and any open vote, then plans a deal, which asks the database for the table afresh.
  // If no hand was in play, nobody is told.
  function voidHand(fault?: unknown) {
    if (fault) console.error(`[Game server] table ${id}, hand ${scene.hand?.id}:`, fault, deeds)
    if (scene.hand) for (const client of clients) refuse(client, VOID)
    vote = null
    Object.assign(scene, { hand: null, turn: null })
    plan(VOID_PAUSE_MS, deal)
  }

  /** The table is gone or another server's: clients come back and learn which. */
  function end() {
    planNothing()
    Object.assign(scene, { hand: null, turn: null })
    for (const client of clients) client.close(RESTARTING, 'Стол закрыт')
    closed()
  }

  // What players want

  function sitOut(seat: SeatRecord) {
    seat.isOut = true
    // The time stands before the spread, so one that is already noted wins and the absence counts
    // from its beginning. That works only while a returning player's `awaySince` is removed and
    // not set to undefined.
    seat.notes = { awaySince: clock.now(), ...seat.notes }
    tellAll(() => ({ type: 'player_sitting_out', data: { playerId: seat.playerId } }))
    return store(seat)
  }

  async function sitDown(client: Client, number: number) {
    const { playerId } = client
    if (!playerId) return refuse(client, 'Войдите, чтобы сесть за стол')
    // Asked twice, answered twice.
    if (seatOf(playerId)?.seat === number) return tell(client, (state) => ({ type: 'joined_table', state }))
    // The database has the last word on whether the seat can be had; its refusal is passed on as
    // it is. The table is read again before anybody is told, so that the state has the new player
    // in it.
    const refusal = await records.seat(id, playerId, number)
    if (refusal) return refuse(client, refusal)
    await readAgain()
    tellAll((state) => ({ type: 'player_joined', playerId, seatNumber: number, state }))
    tell(client, (state) => ({ type: 'joined_table', state }))
    wake()
  }

  /** Whoever has stopped playing gives his seat to others, and gets his chips back. */
  async function sendOffAbsent(now: number) {
    if (scene.record.table_type !== 'cash') return
    const absent = scene.record.seats.filter(
      (seat) => !isReady(seat, scene.record) || away.has(seat.playerId),
    )
    for (const seat of absent) seat.notes = { awaySince: now, ...seat.notes }
    // `leaving` keeps a later wake-up from sending the same player off twice. During a hand he
    // stays in it and folds when his turn comes; `take` forgets him once his seat is gone.
    const gone = absent.filter((seat) => isGone(seat, now) && !leaving.has(seat.playerId))
    for (const { playerId } of gone) {
      leaving.add(playerId)
      await records.leave(id, playerId)
    }
    if (gone.length && !scene.hand) await readAgain()
  }

  async function standUp(client: Client) {
    const seat = seatOf(client.playerId)
    if (!seat) return client.tell({ type: 'left_table', tableId: id, paid: null })
    const { error, paid, is_waiting } = await records.leave(id, seat.playerId)
    // Whoever can't leave now sits out instead. If he has to wait for the end of the hand, he
    // folds, at once if it is his turn and otherwise in `goOn`.
    if (error) return sitOut(seat)
    if (is_waiting) {
      leaving.add(seat.playerId)
      // Queued so that a failure in the hand makes it void instead of being caught in `hear`.
      if (scene.turn?.seat === seat.seat) enqueue(() => play(seat, { kind: 'fold' }))
    } else await readAgain()
    client.tell({ type: 'left_table', tableId: id, paid })
  }

  async function lookAgain(client: Client) {
    if (!client.isAdmin) return refuse(client, 'Это может только администратор')
    await readAgain()
    tellAll((state) => ({ type: 'table_state', state }))
    client.tell({ type: 'players_reloaded', playerCount: scene.record.seats.length })
    wake()
  }

  const answers: { [Type in Known]: (client: Client, message: ClientMessages[Type]) => unknown } = {
    ping: (client) => client.tell({ type: 'pong' }),
    get_state: (client) => tellTable(client, (state) => ({ type: 'table_state', state })),
    reconnect_request: (client) => tellTable(client, (state) => ({ type: 'reconnect_success', state })),
    join_table: (client, { seatNumber }) => sitDown(client, seatNumber),
    leave_table: standUp,
    async action(client, { actionType, amount = 0, turn }) {
      // The number of the turn is compared only if the client sends one; without it the act goes
      // to `play` as it is.
      const seat = seatOf(client.playerId)
      // A second tap may find the next street, which nobody has thought about yet.
      if (!seat || (turn !== undefined && turn !== scene.turn?.number)) return
      const wanted = { kind: actionType, amount }
      const isPulled = client.isBot && scene.hand
      const refusal = await play(seat, isPulled ? pullIntoRange(isPulled.state, seat.seat, wanted) : wanted)
      if (refusal) refuse(client, refusal)
    },
    sit_out(client) {
      const seat = seatOf(client.playerId)
      return seat && !seat.isOut && sitOut(seat)
    },
    async sit_in(client, { postDead, waitForBB }) {
      const seat = seatOf(client.playerId)
      if (!seat) return
      // Taken out altogether, so that the next absence gets a time of its own.
      const { awaySince: _, ...notes } = seat.notes
      Object.assign(seat, { isOut: false, notes: { ...notes, missedTurns: 0, postDead, waitForBB } })
      tellAll(() => ({ type: 'player_sitting_in', data: { playerId: seat.playerId } }))
      await store(seat)
      wake()
    },
    async set_auto_post_blinds(client, { enabled }) {
      const seat = seatOf(client.playerId)
      if (!seat) return
      seat.notes = { ...seat.notes, autoPostBlinds: enabled }
      await store(seat)
      tell(client, (state) => ({ type: 'table_state', state }))
    },
    // They are in front of him with the next hand, or now if there is none.
    tournament_rebuy: () => scene.hand || enqueue(deal),
    // `deal` drops whatever is planned, and during a vote that would be its time-out, so the chips
    // then wait for the hand that follows.
    add_chips: () => scene.hand || vote || enqueue(deal),
    straddle_request: ({ playerId }) => playerId && straddlers.add(playerId),
    bomb_pot_vote: (client, { accept }) => answer('bomb_pot', client, accept),
    run_it_twice_vote: (client, { accept }) => answer('run_it_twice', client, accept),
    chat(client, { message }) {
      const { chat_enabled, chat_slow_mode, chat_slow_mode_interval } = scene.record
      const { playerId, name } = seatOf(client.playerId) ?? {}
      if (!playerId || !name) return
      const now = clock.now()
      // One second between messages at least, more in slow mode. It is counted for the player and
      // not for his window, so opening another one doesn't help.
      const pause = (chat_slow_mode ? chat_slow_mode_interval : 1) * 1000
      if (!chat_enabled) return refuse(client, 'Чат за этим столом выключен')
      if (now - (spokeAt.get(playerId) ?? 0) < pause) return refuse(client, 'Не так быстро')
      spokeAt.set(playerId, now)
      tellAll(() => ({ type: 'chat', playerId, playerName: name, message }))
    },
    async update_table_settings(client, { settings }) {
      if (!client.isAdmin) return refuse(client, 'Настройки стола меняет администратор')
      // Merged with the current settings, so that a change of one blind is still compared with the
      // other.
      const all = { ...settingsOf(scene.record), ...settings }
      const changes = readSettings(all)
      if (typeof changes === 'string') return refuse(client, changes)
      // The scene keeps its old record here; the new values count once the table is read again, as
      // `begin` does for each hand.
      await records.change(id, changes)
      tellAll(() => ({ type: 'settings_updated', settings: all }))
    },
    subscribe(client) {
      subscribeAsBot(client)
      tell(client, (state) => ({ type: 'table_state', state }))
    },
    sync_players: lookAgain,
    reload_players: lookAgain,
  }

  async function hear(client: Client, { type, ...message }: Incoming) {
    // What goes wrong in a hand makes it void; anything else concerns only who asked.
    if (type === 'action') return answers.action(client, message as ClientMessages['action'])
    try {
      await answers[type](client, message as never)
    } catch (error) {
      console.warn(`[Game server] ${type}:`, error)
      refuse(client, 'Не получилось. Попробуйте ещё раз')
    }
  }

  return {
    enter: (client) =>
      enqueue(async () => {
        // A second window takes the place of the first.
        for (const other of clients)
          if (client.playerId && other.playerId === client.playerId)
            other.close(CLOSED_FOR_GOOD, 'Стол открыт в другом окне')
        clients.add(client)
        // He may have been sent here a moment ago.
        if (scene.record.tournament && client.playerId && !seatOf(client.playerId)) await readAgain()
        tellTable(client, (state) => ({ type: 'table_state', state }))
        const seat = seatOf(client.playerId)
        if (!seat) return wake()
        // Tells whoever sits here that the hand begun before this table was set up is void. It
        // stops with the first hand that begins.
        if (wasCut && !scene.hand) refuse(client, VOID)
        const { awaySince: _, ...notes } = seat.notes
        seat.notes = notes
        // True only for somebody who was missing, which includes all seated players after the
        // table was set up, until each has come once.
        if (away.delete(seat.playerId))
          tellAll(() => ({ type: 'player_reconnected', data: { playerId: seat.playerId } }))
        wake()
      }),
    leave: (client) =>
      enqueue(() => {
        if (!clients.delete(client)) return
        const { playerId } = client
        // When a second window pushes out the first, the first one's leaving is handled after the
        // second is in `clients`, so the player isn't reported as gone.
        const isStillHere = [...clients].some((other) => other.playerId === playerId)
        if (!playerId || !seatOf(playerId) || isStillHere) return
        away.add(playerId)
        tellAll(() => ({ type: 'player_disconnected', data: { playerId } }))
      }),
    // Checked when the message's turn in the queue comes, so what a client sent before leaving is
    // dropped if he has left by then.
    hear: (client, message) => enqueue(() => clients.has(client) && hear(client, message)),
    wake: (hasChanged, restsUntil) =>
      enqueue(async () => {
        if (hasChanged) isHalted = false
        if (restsUntil && scene.hand && !isResting) {
          isResting = true
          tellBreak('break_starting', restsUntil)
        }
        const now = clock.now()
        // Sessions that have run out are closed only between hands, so nobody loses his connection
        // in the middle of one for that reason.
        if (!scene.hand)
          for (const client of clients) if (client.expiresAt < now) client.close(TOKEN_EXPIRED, 'Сеанс истёк')
        await sendOffAbsent(now)
        // After a change the database is asked for a hand at once, without the usual delay, unless
        // something is planned already.
        return hasChanged && !scene.hand && !cancel && !isClosing ? deal() : wake()
      }),
    isEmpty: () => !clients.size && !scene.record.seats.length,
    isBusy: () => !!scene.hand || isSeen(),
    report: () => ({
      people: [...clients].filter(({ isHouse }) => !isHouse).length,
      hand: scene.hand && !scene.hand.paid ? noteOf(scene, scene.hand) : null,
    }),
    close: () =>
      new Promise((done) => {
        closed = done
        enqueue(() => {
          isClosing = true
          // With a hand in the scene the answer comes from `deal` later, after the result has been
          // stored and shown and its pause is over.
          if (!scene.hand) done()
        })
      }),
  }
}

/** Whoever isn't there pays his blinds and folds. Where nobody is, all play on until one has everything. */
function actForAbsent(hand: Hand, seats: readonly SeatRecord[]): Act {
  const isAnybodyHere = hand.seats.some(
    ({ seat, isFolded }) => !isFolded && seats.some((one) => one.seat === seat && !one.isOut),
  )
  // Checking costs nothing, so it comes first whether or not anybody is there.
  if (optionsOf(hand)?.canCheck) return { kind: 'check' }
  return { kind: isAnybodyHere ? 'fold' : 'call' }
}

/** The table right after an act, before the bets are gathered and the next card is turned. */
function keepStreet(before: Hand, after: Hand): Hand {
  const seats = before.seats.map((player) => {
    const next = after.seats.find(({ seat }) => seat === player.seat) ?? player
    // `after` may already belong to the next street, with its bets set back, so the bet is worked
    // out from what the player has put in altogether: with 100 in front of him and a total that
    // grows from 150 to 350, it becomes 300.
    return { ...next, bet: player.bet + next.total - player.total }
  })
  const currentBet = Math.max(before.currentBet, ...seats.map(({ bet }) => bet))
  // The phase and the board stay those of the street on which the act was made, and nobody is to
  // act while it is shown.
  return { ...before, seats, currentBet, turn: null }
}

/** Every order of the cards is as likely as any other, and stands before the first one is dealt. */
function shuffle(draw: (below: number) => number): Card[] {
  const deck = Array.from({ length: DECK_SIZE }, (_, card) => card)
  // Going down from the end, each place takes a card from those not yet fixed, itself included.
  // Drawing below `index` instead would never leave a card where it is, and many orders could not
  // come up.
  for (let index = DECK_SIZE - 1; index > 0; index--) {
    const other = draw(index + 1)
    ;[deck[index], deck[other]] = [deck[other] as Card, deck[index] as Card]
  }
  return deck
}
