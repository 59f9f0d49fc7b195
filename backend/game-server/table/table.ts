import type { Tables } from '../../../src/core/backend/database.types.ts'
import { filterProfanity } from '../../../src/poker/chat-filter.ts'
import { CLOSED_FOR_GOOD, type ClientMessages, OPENED_ELSEWHERE } from '../../../src/poker/protocol.ts'
import { settingsOf } from '../../../src/poker/table-settings.ts'
import { subscribeAsBot } from '../bots.ts'
import type { Incoming, Known } from '../incoming.ts'
import type { TableRecord } from '../records.ts'
import { pullIntoRange } from '../rules/hand.ts'
import { createDealer } from './dealer.ts'
import { type Client, createFloor, isOvertaken } from './floor.ts'
import type { Means } from './means.ts'
import type { Told } from './pace.ts'
import { createSeats } from './seats.ts'
import { readChange } from './settings.ts'
import { createTournamentNews } from './tournament-news.ts'
import { noteOf } from './view.ts'

export interface Table {
  enter(client: Client): void
  leave(client: Client): void
  hear(client: Client, message: Incoming): void
  /** Is called now and then, and when the database has something new about the table. */
  wake(hasChanged?: boolean, restsUntil?: number | null, people?: number): void
  /** Nobody is there. */
  isEmpty(): boolean
  /** A hand is played, or somebody is there who waits for one. */
  isBusy(): boolean
  /** Who is connected, and where the hand stands that is to be seen. */
  report(): { people: number; hand: Partial<Tables<'poker_hands'>> | null }
  /** Lets the hand in play end, and answers when that is done. */
  close(): Promise<void>
}

/** On a slow line words that were written apart arrive together. */
const LATE_MS = 2000
const LEFT = 'Вы вышли из-за стола. Место освободится после этой раздачи'
const CUT_OFF = 'Игровой сервер перезапустился. Раздача отменена, ставки вернулись к игрокам'

/** One table: what somebody may want there. Its hands are the dealer's. */
export function createTable(first: TableRecord, means: Means): Table {
  const { records, clock } = means
  const { id } = first
  const floor = createFloor(first, clock)
  const { scene, clients, away, gone, enqueue, seatOf, changeSeat, tell, tellAll, notify, refuse } = floor
  const news = createTournamentNews(floor, records, clock)
  const seats = createSeats(floor, means, news)
  const dealer = createDealer(floor, means, seats, news)
  /** Whose last hand was lost with the server that dealt it, and who doesn't know yet. */
  const cutOff = new Set(first.current_hand_id ? first.seats.map(({ playerId }) => playerId) : [])
  let arriving = 0
  const spokeAt = new Map<string, number>()

  /** Whoever comes in the middle of a turn learns how long it still takes. A bot from outside would act a second time. */
  function tellTable(client: Client, told: Told) {
    tell(client, told)
    if (!client.isBot || client.isHouse) dealer.tellTurn(client)
  }

  /** What a player's other screens tell him depends on whether he has his tournament's table open. */
  async function notePresence(client: Client, isHere?: true) {
    const seat = seatOf(client.playerId)
    if (!seat || !scene.record.tournament || client.isBot || seat.notes.isHere === isHere) return
    changeSeat(seat, { notes: { ...seat.notes, isHere } })
    await seats.store(seat)
  }

  async function sitDown(client: Client, number: number) {
    const { playerId } = client
    if (!playerId) return refuse(client, 'Войдите, чтобы сесть за стол')
    // Asked twice, answered twice.
    if (seatOf(playerId)?.seat === number) return tell(client, (state) => ({ type: 'joined_table', state }))
    const refusal = await records.seat(id, playerId, number)
    await seats.readAgain()
    // He may have it since a first try whose answer was lost.
    if (refusal && seatOf(playerId)?.seat !== number) return refuse(client, refusal)
    tellSeated(client)
    dealer.wake()
  }

  function tellSeated(client: Client) {
    const { playerId, seat } = seatOf(client.playerId) ?? {}
    if (!playerId || seat === undefined) return
    tellAll((state) => ({ type: 'player_joined', playerId, seatNumber: seat, state }))
    tell(client, (state) => ({ type: 'joined_table', state }))
  }

  /** A player's seat may be there before his line: he was moved here, or it was lost while he paid. */
  async function findSeat(client: Client) {
    const { playerId } = client
    if (!playerId || seatOf(playerId)) return
    const isMoved = scene.record.tournament !== null
    // Whoever looks on does so without an answer, too.
    if (!isMoved && (await records.seat(id, playerId, null).catch(String))) return
    await seats.readAgain()
    if (!isMoved) tellSeated(client)
  }

  async function standUp(client: Client) {
    const seat = seatOf(client.playerId)
    if (!seat) return client.tell({ type: 'left_table', tableId: id, paid: null })
    const { error, paid, is_waiting } = await records.leave(id, seat.playerId)
    if (error) return seats.sitOut(seat)
    if (is_waiting) {
      seats.leaving.add(seat.playerId)
      dealer.votes.answer('run_it_twice', client, false)
      if (scene.turn?.seat === seat.seat) await dealer.play(seat, { kind: 'fold' })
    } else await seats.readAgain()
    client.tell({ type: 'left_table', tableId: id, paid })
  }

  async function lookAgain(client: Client) {
    if (!client.isAdmin) return refuse(client, 'Это может только администратор')
    await seats.readAgain()
    tellAll((state) => ({ type: 'table_state', state }))
    client.tell({ type: 'players_reloaded', playerCount: scene.record.seats.length })
    dealer.wake()
  }

  const answers: { [Type in Known]: (client: Client, message: ClientMessages[Type]) => unknown } = {
    ping: (client) => client.tell({ type: 'pong' }),
    get_state: (client) => tellTable(client, (state) => ({ type: 'table_state', state })),
    reconnect_request: (client) => tellTable(client, (state) => ({ type: 'reconnect_success', state })),
    join_table: (client, { seatNumber }) => sitDown(client, seatNumber),
    leave_table: standUp,
    async action(client, { actionType, amount = 0, turn }) {
      const seat = seatOf(client.playerId)
      // A second tap may find the next street, which nobody has thought about yet.
      if (!seat || (turn !== undefined && turn !== scene.turn?.number)) return
      const wanted = { kind: actionType, amount }
      const isPulled = client.isBot && scene.hand
      const refusal = await dealer.play(
        seat,
        isPulled ? pullIntoRange(isPulled.played, seat.seat, wanted) : wanted,
      )
      if (refusal) refuse(client, refusal)
    },
    sit_out(client) {
      const seat = seatOf(client.playerId)
      return seat && !seat.isOut && seats.sitOut(seat)
    },
    async sit_in(client, { postDead, waitForBB }) {
      const seat = seatOf(client.playerId)
      if (!seat) return
      const { awaySince: _, ...notes } = seat.notes
      changeSeat(seat, { isOut: false, notes: { ...notes, missedTurns: 0, postDead, waitForBB } })
      tellAll((state) => ({ type: 'player_sitting_in', data: { playerId: seat.playerId }, state }))
      await seats.store(seat)
      dealer.wake()
    },
    async set_auto_post_blinds(client, { enabled }) {
      const seat = seatOf(client.playerId)
      if (!seat) return
      changeSeat(seat, { notes: { ...seat.notes, autoPostBlinds: enabled } })
      await seats.store(seat)
      tell(client, (state) => ({ type: 'table_state', state }))
    },
    async tournament_rebuy({ playerId }) {
      const seat = seatOf(playerId)
      if (!scene.record.tournament || !seat) return
      if (!scene.hand) return dealer.dealNow()
      // The others play on, but his chips are in front of him already.
      const stored = (await records.read(id))?.seats.find((one) => one.playerId === playerId)
      if (seat.stack || !stored) return
      changeSeat(seat, { stack: stored.stack })
      tellAll((state) => ({ type: 'table_state', state }))
    },
    // Bought chips are in front of him with the next hand, or now if there is none.
    add_chips: ({ playerId }) => seatOf(playerId) && dealer.dealNow(),
    straddle_request: ({ playerId }) => playerId && seatOf(playerId) && dealer.straddlers.add(playerId),
    bomb_pot_vote: (client, { accept }) => dealer.votes.answer('bomb_pot', client, accept),
    run_it_twice_vote: (client, { accept }) => dealer.votes.answer('run_it_twice', client, accept),
    chat(client, { message }) {
      const { chat_enabled, chat_slow_mode, chat_slow_mode_interval } = scene.record
      const { playerId, name } = seatOf(client.playerId) ?? {}
      if (!playerId || !name) return
      const now = clock.now()
      const pause = (chat_slow_mode ? chat_slow_mode_interval : 1) * 1000
      if (!chat_enabled) return refuse(client, 'Чат за этим столом выключен', message)
      const mayAt = (spokeAt.get(playerId) ?? 0) + pause
      if (now < mayAt - LATE_MS) return refuse(client, 'Не так быстро', message)
      spokeAt.set(playerId, Math.max(now, mayAt))
      const { filtered } = filterProfanity(message)
      tellAll(() => ({ type: 'chat', playerId, playerName: name, message: filtered }))
    },
    async update_table_settings(client, { settings, changed }) {
      if (!client.isAdmin) return refuse(client, 'Настройки стола меняет администратор')
      const stored = await records.read(id)
      if (!stored) return seats.end()
      const meant = Object.entries(settings).filter(([name]) => changed?.includes(name) ?? true)
      const changes = readChange(Object.fromEntries(meant), stored)
      if (typeof changes === 'string') return refuse(client, changes)
      await records.change(id, changes)
      tellAll(() => ({ type: 'settings_updated', settings: settingsOf({ ...stored, ...changes }) }))
    },
    async subscribe(client) {
      if (client.isBot) return
      subscribeAsBot(client)
      // Nobody is there to say that the bot is back.
      if (seatOf(client.playerId)?.isOut) await answers.sit_in(client, {})
      tell(client, (state) => ({ type: 'table_state', state }))
      // He was moved while his line was cut; a person's screen finds out by itself.
      if (client.playerId && !seatOf(client.playerId)) return news.tellWhereTo(client.playerId, client)
      dealer.tellTurn(client)
    },
    sync_players: lookAgain,
    reload_players: lookAgain,
  }

  async function hear(client: Client, { type, ...message }: Incoming) {
    try {
      await answers[type](client, message as never)
      dealer.votes.excuseAbsent()
    } catch (error) {
      console.warn(`[Game server] ${type}:`, error)
      refuse(client, 'Не получилось. Попробуйте ещё раз')
    }
  }

  return {
    enter(client) {
      arriving++
      enqueue(async () => {
        arriving--
        const others = [...clients].filter((other) => client.playerId && other.playerId === client.playerId)
        if (others.some((other) => isOvertaken(client, other)))
          return client.close(CLOSED_FOR_GOOD, 'Стол уже открыт')
        // A second window takes the place of the first.
        for (const other of others) other.close(OPENED_ELSEWHERE, 'Стол открыт в другом окне')
        clients.add(client)
        if (client.playerId) gone.delete(client.playerId)
        await findSeat(client)
        // Before he hears who sits there.
        const isBack = client.playerId !== null && away.delete(client.playerId)
        tellTable(client, (state) => ({ type: 'table_state', state }))
        dealer.tellNews(client)
        const seat = seatOf(client.playerId)
        if (!seat) {
          await seats.tellFarewell(client)
          return dealer.wake()
        }
        if (cutOff.delete(seat.playerId)) notify(client, CUT_OFF)
        if (seats.leaving.has(seat.playerId)) notify(client, LEFT)
        const { awaySince: _, ...notes } = seat.notes
        changeSeat(seat, { notes: scene.record.tournament ? { ...notes, hasCome: true } : notes })
        if (isBack)
          tellAll((state) => ({ type: 'player_reconnected', data: { playerId: seat.playerId }, state }))
        dealer.wake()
        await notePresence(client, true)
      })
    },
    leave: (client) =>
      enqueue(async () => {
        if (!clients.delete(client)) return
        const { playerId } = client
        const isStillHere = [...clients].some((other) => other.playerId === playerId)
        if (!playerId || !seatOf(playerId) || isStillHere) return
        away.add(playerId)
        if (client.hasClosedPage) gone.add(playerId)
        tellAll((state) => ({ type: 'player_disconnected', data: { playerId }, state }))
        await notePresence(client)
      }),
    hear: (client, message) => enqueue(() => clients.has(client) && hear(client, message)),
    wake: (hasChanged, restsUntil, people) =>
      enqueue(async () => {
        if (people !== undefined) await dealer.breakOffBroken(people)
        if (restsUntil && scene.hand) news.announceBreak('break_starting', restsUntil)
        if (!scene.hand) floor.closeExpired()
        await seats.sendOffAbsent(clock.now())
        dealer.wake(hasChanged)
      }),
    isEmpty: () => !clients.size && !arriving && !scene.record.seats.length,
    isBusy: () => !!scene.hand || floor.isSeen(),
    report() {
      const people = [...clients].filter(({ isHouse }) => !isHouse)
      const spectators = people.filter(({ playerId }) => !seatOf(playerId)).length
      return {
        people: people.length,
        hand: scene.hand && noteOf(scene, scene.hand, spectators),
      }
    },
    close: dealer.close,
  }
}
