import { type Card, DECK_SIZE } from '../../src/poker/cards/codes.ts'
import {
  CLOSED_FOR_GOOD,
  type ClientMessages,
  type ServerMessage,
  TOKEN_EXPIRED,
} from '../../src/poker/protocol.ts'
import type { Clock } from './clock.ts'
import { type Deed, recordOf } from './hand-record.ts'
import type { Incoming, Known } from './incoming.ts'
import { DEAL_MS, PRE_DEAL_MS, type Step, showEnd, type Told } from './pace.ts'
import type { Records, SeatRecord, SeatUpdate, TableRecord } from './records.ts'
import { firstPositions, nextPositions } from './rules/blinds.ts'
import { type Act, act, dealHand, type Hand, optionsOf, runOut, settle } from './rules/hand.ts'
import { type Scene, snapshotFor, timeBankOf } from './view.ts'

/** Somebody who looks at a table, from a seat or from outside. */
export interface Client {
  playerId: string | null
  isAdmin: boolean
  /** When his token runs out. */
  expiresAt: number
  tell(message: ServerMessage): void
  close(code: number, reason: string): void
}

export interface Means {
  records: Records
  clock: Clock
  /** A whole number below the given one, which nobody can foresee. */
  draw(below: number): number
}

export interface Table {
  enter(client: Client): void
  leave(client: Client): void
  hear(client: Client, message: Incoming): void
  /** Is called now and then, and when the database has something new about the table. */
  wake(hasChanged?: boolean): void
  /** Nobody is there. */
  isEmpty(): boolean
  /** Lets the hand in play end, and answers when that is done. */
  close(): Promise<void>
}

/** A tap that left in time counts, however long it was on its way. */
const GRACE_MS = 800
const RESTARTING = 1012
const FOLDED_PAUSE_MS = 1500
const SHOWDOWN_PAUSE_MS = 2500
const TIME_BANK = { most: 60, grows: 5, everyHands: 10 }
const VOID = 'Раздача отменена, фишки возвращены'

/** Everything that happens at a table stands in one queue, so nothing happens in the middle of anything else. */
export function createTable(first: TableRecord, { records, clock, draw }: Means): Table {
  const { id } = first
  const clients = new Set<Client>()
  const away = new Set<string>()
  /** Players who leave after this hand and act no more. */
  const leaving = new Set<string>()
  const scene: Scene = { record: first, hand: null, turn: null, away }
  let deeds: Deed[] = []
  let turns = Math.floor(clock.now() / 1000)
  let queue = Promise.resolve()
  let isClosing = false
  let closed = () => {}

  const enqueue = (work: () => unknown) => {
    queue = queue.then(work).then(() => {}, voidHand)
  }

  /** The one thing that the table waits for: the end of a turn, the next card, the next hand. */
  let cancel: (() => void) | null = null
  function plan(ms: number, work: () => unknown) {
    cancel?.()
    let isDue = true
    const stop = clock.after(ms, () =>
      enqueue(() => {
        if (!isDue) return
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
  const tellAll = (told: Told) => {
    for (const client of clients) tell(client, told)
  }
  const refuse = (client: Client, error: string) => client.tell({ type: 'error', error, message: error })

  /** The table as the database has it by now; whoever is missing has left. */
  function take(record: TableRecord) {
    const gone = scene.record.seats.filter(
      ({ playerId }) => !record.seats.some((seat) => seat.playerId === playerId),
    )
    scene.record = record
    for (const { playerId } of gone) {
      leaving.delete(playerId)
      away.delete(playerId)
      tellAll((state) => ({ type: 'player_left', playerId, state }))
    }
  }

  /** What is remembered of the seats counts, not what was stored before this hand. */
  async function readAgain() {
    const record = await records.read(id)
    if (!record) return end()
    for (const seat of record.seats) {
      const { isOut, notes } = seatOf(seat.playerId) ?? seat
      Object.assign(seat, { isOut, notes })
    }
    take(record)
  }

  const store = (seat: SeatRecord) => records.noteSeats(id, [updateOf(seat)])

  // A hand

  const canDeal = () => scene.record.seats.filter(({ isOut, stack }) => !isOut && stack).length > 1

  function wake() {
    if (!scene.hand && !cancel && canDeal() && !isClosing)
      plan(scene.record.auto_start_delay_seconds * 1000, deal)
  }

  async function deal() {
    planNothing()
    if (isClosing) return closed()
    const record = await records.openHand(id)
    if (!record) return end()
    Object.assign(scene, { hand: null, turn: null })
    take(record)
    if (!record.current_hand_id) return tellAll((state) => ({ type: 'table_state', state }))
    const players = record.seats.filter(({ isOut, stack }) => !isOut && stack)
    const seats = players.map(({ seat }) => seat)
    const state = dealHand({
      players,
      ...(record.last
        ? nextPositions(record.last, seats)
        : firstPositions(seats[draw(seats.length)] ?? 0, seats)),
      smallBlindAmount: record.small_blind,
      bigBlindAmount: record.big_blind,
      ante: record.ante,
      deck: shuffle(draw),
    })
    deeds = []
    scene.hand = {
      id: record.current_hand_id,
      state,
      phase: 'preflop',
      board: [],
      shown: [],
      paid: null,
      isRaised: false,
    }
    tellAll((state) => ({ type: 'hand_started', state }))
    for (const client of clients) {
      const { myCards, mySeat } = look(client)
      if (mySeat !== null && myCards.length)
        client.tell({ type: 'cards_dealt', cards: myCards, seatNumber: mySeat })
    }
    await goOn(state)
  }

  async function goOn(state: Hand) {
    const seat = state.turn === null ? undefined : seatAt(state.turn)
    if (!seat) return finish(state)
    if (leaving.has(seat.playerId)) {
      await play(seat, { kind: 'fold' })
      return
    }
    beginTurn(seat, scene.record.action_time_seconds, false)
    const { number, startedAt, seconds } = scene.turn ?? { number: 0, startedAt: 0, seconds: 0 }
    tellAll(() => ({
      type: 'turn_changed',
      currentPlayerSeat: seat.seat,
      phase: state.phase,
      turn: number,
      actionStartTime: startedAt,
      actionTimeTotal: seconds,
      timeRemaining: seconds,
      isTimeBankPhase: false,
    }))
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
    if (missedTurns > 1) await sitOut(seat)
    await play(seat, { kind: optionsOf(hand.state)?.canCheck ? 'check' : 'fold' }, missedTurns)
  }

  /** Answers why the act is impossible, if it is. */
  async function play(seat: SeatRecord, wanted: Act, missedTurns = 0): Promise<string | null> {
    const { hand, turn, record } = scene
    if (!hand || !turn) return 'Сейчас не ваш ход'
    const before = hand.state
    const after = act(before, seat.seat, wanted)
    if (typeof after === 'string') return after
    planNothing()
    scene.turn = null
    const used = turn.isTimeBank ? Math.ceil((clock.now() - turn.startedAt) / 1000) : 0
    seat.notes = { ...seat.notes, missedTurns, timeBank: Math.max(0, timeBankOf(seat, record) - used) }
    hand.state = keepStreet(before, after)
    hand.isRaised ||= before.phase === 'preflop' && hand.state.currentBet > before.currentBet
    tellAct(seat, wanted, hand.state)
    if (after.turn !== null && after.phase === before.phase) {
      hand.state = after
      await goOn(after)
      return null
    }
    collectBets(hand.state)
    hand.state = { ...after, seats: after.seats.map((player) => ({ ...player, bet: 0 })) }
    if (after.phase !== before.phase) {
      Object.assign(hand, { phase: after.phase, board: after.board })
      tellAll((state) => ({
        type: 'phase_change',
        phase: after.phase,
        preDealDelay: PRE_DEAL_MS,
        dealDelay: DEAL_MS,
        state,
      }))
    }
    await goOn(hand.state)
    return null
  }

  function tellAct({ playerId, seat }: SeatRecord, wanted: Act, { seats, phase }: Hand) {
    const player = seats.find((one) => one.seat === seat)
    const actionType =
      player?.stack === 0 && 'fold check'.includes(wanted.kind) === false ? 'allin' : wanted.kind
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

  function collectBets({ seats }: Hand) {
    const bets = seats
      .filter(({ bet }) => bet)
      .map(({ seat, bet }) => ({ playerId: seatAt(seat)?.playerId ?? '', seatNumber: seat, amount: bet }))
    if (bets.length)
      tellAll(() => ({
        type: 'bets_collected',
        bets,
        isBombPot: false,
        collectionDelay: 500,
        staggerDelay: 80,
      }))
  }

  /** The result is stored before anybody sees it: whoever pulls a plug now changes nothing. */
  async function finish(state: Hand) {
    const { hand, record } = scene
    if (!hand) return
    const final = runOut(state)
    const { rake_percent: percent, rake_cap: cap } = record
    const isTaken = record.table_type === 'cash'
    const outcome = settle(final, { percent: isTaken ? percent : 0, cap })
    for (const seat of record.seats) seat.notes = growTimeBank(seat, record)
    const isStored = await records.closeHand(hand.id, recordOf({ record, state: final, outcome, deeds }))
    if (!isStored) return voidHand()
    const pause = Math.max(SHOWDOWN_PAUSE_MS, record.auto_start_delay_seconds * 1000)
    show(showEnd(hand, final, outcome, record.seats), () =>
      plan(outcome.isUncontested ? FOLDED_PAUSE_MS : pause, deal),
    )
  }

  function show([step, ...rest]: Step[], done: () => void) {
    if (!step) return done()
    plan(step.afterMs, () => {
      scene.hand = step.hand
      for (const told of step.told) tellAll(told)
      show(rest, done)
    })
  }

  function voidHand(fault?: unknown) {
    if (fault) console.error(`[Game server] table ${id}, hand ${scene.hand?.id}:`, fault, deeds)
    if (scene.hand) for (const client of clients) refuse(client, VOID)
    Object.assign(scene, { hand: null, turn: null })
    plan(FOLDED_PAUSE_MS, deal)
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
    tellAll(() => ({ type: 'player_sitting_out', data: { playerId: seat.playerId } }))
    return store(seat)
  }

  async function sitDown(client: Client, number: number) {
    const { playerId } = client
    if (!playerId) return refuse(client, 'Войдите, чтобы сесть за стол')
    const refusal = await records.seat(id, playerId, number)
    if (refusal) return refuse(client, refusal)
    await readAgain()
    tellAll((state) => ({ type: 'player_joined', playerId, seatNumber: number, state }))
    tell(client, (state) => ({ type: 'joined_table', state }))
    wake()
  }

  async function standUp(client: Client) {
    const seat = seatOf(client.playerId)
    if (!seat) return client.tell({ type: 'left_table', tableId: id, paid: null })
    const { error, paid, is_waiting } = await records.leave(id, seat.playerId)
    if (error) return sitOut(seat)
    if (is_waiting) {
      leaving.add(seat.playerId)
      if (scene.turn?.seat === seat.seat) await play(seat, { kind: 'fold' })
    } else await readAgain()
    client.tell({ type: 'left_table', tableId: id, paid })
  }

  const answers: { [Type in Known]: (client: Client, message: ClientMessages[Type]) => unknown } = {
    ping: (client) => client.tell({ type: 'pong' }),
    get_state: (client) => tell(client, (state) => ({ type: 'table_state', state })),
    reconnect_request: (client) => tell(client, (state) => ({ type: 'reconnect_success', state })),
    join_table: (client, { seatNumber }) => sitDown(client, seatNumber),
    leave_table: standUp,
    async action(client, { actionType, amount = 0, turn }) {
      const seat = seatOf(client.playerId)
      // A second tap may find the next street, which nobody has thought about yet.
      if (!seat || (turn !== undefined && turn !== scene.turn?.number)) return
      const refusal = await play(seat, { kind: actionType, amount })
      if (refusal) refuse(client, refusal)
    },
    sit_out(client) {
      const seat = seatOf(client.playerId)
      return seat && !seat.isOut && sitOut(seat)
    },
    async sit_in(client) {
      const seat = seatOf(client.playerId)
      if (!seat) return
      Object.assign(seat, { isOut: false, notes: { ...seat.notes, missedTurns: 0 } })
      tellAll(() => ({ type: 'player_sitting_in', data: { playerId: seat.playerId } }))
      await store(seat)
      wake()
    },
    // They are in front of him with the next hand, or now if there is none.
    add_chips: () => scene.hand || deal(),
    chat(client, { message }) {
      const { playerId = '', name } = seatOf(client.playerId) ?? {}
      if (name) tellAll(() => ({ type: 'chat', playerId, playerName: name, message }))
    },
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
      enqueue(() => {
        // A second window takes the place of the first.
        for (const other of clients)
          if (client.playerId && other.playerId === client.playerId)
            other.close(CLOSED_FOR_GOOD, 'Стол открыт в другом окне')
        clients.add(client)
        tell(client, (state) => ({ type: 'table_state', state }))
        const seat = seatOf(client.playerId)
        if (!seat) return
        if (scene.record.isVoided && !scene.hand) refuse(client, VOID)
        if (away.delete(seat.playerId))
          tellAll(() => ({ type: 'player_reconnected', data: { playerId: seat.playerId } }))
        wake()
      }),
    leave: (client) =>
      enqueue(() => {
        if (!clients.delete(client)) return
        const { playerId } = client
        const isStillHere = [...clients].some((other) => other.playerId === playerId)
        if (!playerId || !seatOf(playerId) || isStillHere) return
        away.add(playerId)
        tellAll(() => ({ type: 'player_disconnected', data: { playerId } }))
      }),
    hear: (client, message) => enqueue(() => hear(client, message)),
    wake: (hasChanged) =>
      enqueue(() => {
        const now = clock.now()
        if (!scene.hand)
          for (const client of clients) if (client.expiresAt < now) client.close(TOKEN_EXPIRED, 'Сеанс истёк')
        return hasChanged && !scene.hand && !cancel && !isClosing ? deal() : wake()
      }),
    isEmpty: () => !clients.size && !scene.record.seats.length,
    close: () =>
      new Promise((done) => {
        closed = done
        enqueue(() => {
          isClosing = true
          if (!scene.hand) done()
        })
      }),
  }
}

const updateOf = ({ playerId, isOut, notes }: SeatRecord): SeatUpdate => ({
  player_id: playerId,
  status: isOut ? 'sitting_out' : 'active',
  notes,
})

/** Who plays on gets time back. */
function growTimeBank(seat: SeatRecord, record: TableRecord) {
  const hands = (seat.notes.hands ?? 0) + 1
  if (hands < TIME_BANK.everyHands) return { ...seat.notes, hands }
  const timeBank = Math.min(TIME_BANK.most, timeBankOf(seat, record) + TIME_BANK.grows)
  return { ...seat.notes, hands: 0, timeBank: Math.max(timeBank, timeBankOf(seat, record)) }
}

/** The table right after an act, before the bets are gathered and the next card is turned. */
function keepStreet(before: Hand, after: Hand): Hand {
  const seats = before.seats.map((player) => {
    const next = after.seats.find(({ seat }) => seat === player.seat) ?? player
    return { ...next, bet: player.bet + next.total - player.total }
  })
  const currentBet = Math.max(before.currentBet, ...seats.map(({ bet }) => bet))
  return { ...before, seats, currentBet, turn: null }
}

/** Every order of the cards is as likely as any other, and stands before the first one is dealt. */
function shuffle(draw: (below: number) => number): Card[] {
  const deck = Array.from({ length: DECK_SIZE }, (_, card) => card)
  for (let index = DECK_SIZE - 1; index > 0; index--) {
    const other = draw(index + 1)
    ;[deck[index], deck[other]] = [deck[other] as Card, deck[index] as Card]
  }
  return deck
}
