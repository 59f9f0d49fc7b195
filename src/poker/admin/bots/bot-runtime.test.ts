/*
 * Plays the bot runtime against a fake WebSocket under fake timers. Each opened connection puts a
 * Line into lines, through which a test speaks as the server and reads what the bot sent. play
 * connects bots to one table and moves the clock until they are ready; after that a test sends
 * frames, advances time and checks actions, log and view.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createBotLog } from './bot-log.ts'
import { createBotRuntime } from './bot-runtime.ts'
import { CASH_BOTS } from './bot-texts.ts'

/** The game server's end of each connection that was ever opened, the oldest first. */
let lines: Line[] = []

class Line {
  static OPEN = 1
  readyState = 0
  sent: { type: string; turn?: number }[] = []
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  onclose?: (event: { code: number; reason: string }) => void

  constructor(readonly address: string) {
    lines.push(this)
    // Opening waits for a timer, so that whoever made the socket can set its handlers first.
    setTimeout(() => {
      this.readyState = Line.OPEN
      this.onopen?.()
    })
  }
  send(text: string) {
    const message = JSON.parse(text)
    // Pings are answered but not recorded, so sent holds just the messages that the tests compare.
    if (message.type === 'ping') return setTimeout(() => this.say({ type: 'pong' }))
    this.sent.push(message)
    // Until then it is silent.
    if (message.type === 'subscribe') this.say({ type: 'table_state' })
  }
  close() {
    this.readyState = 3
  }
  say(message: object) {
    this.onmessage?.({ data: JSON.stringify(message) })
  }
  giveTurn(turn: number, currentPlayerSeat = 0) {
    const state = { currentBet: 0, callAmount: 0, myBet: 0, pot: 30, phase: 'flop', playersInHand: 2 }
    const data = { ...state, isRaised: false, communityCards: ['2h', '7c', 'Kd'], currentPlayerSeat, turn }
    this.say({ type: 'turn_update', data })
  }
  /**
   * The turn numbers of the actions sent: [7] means one action, in answer to turn 7.
   */
  acts = () => this.sent.filter(({ type }) => type === 'action').map(({ turn }) => turn)
}

const line = {
  clock: {
    now: Date.now,
    after(ms: number, work: () => void) {
      const timer = setTimeout(work, ms)
      return () => clearTimeout(timer)
    },
  },
  addressOf: (table: string, player: string | null) => `${table}/${player}`,
  readToken: async () => 'token',
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Line)
  lines = []
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

let log = createBotLog()

async function play(...names: string[]) {
  log = createBotLog()
  const runtime = createBotRuntime(CASH_BOTS, log, line)
  // Not awaited, because it pauses after each bot and the clock moves only with the advance below.
  runtime.connectBots(
    names.map((name, seat) => ({
      playerId: name,
      playerName: name,
      tableId: 'table',
      seatNumber: seat,
      players: names.length,
    })),
  )
  // Long enough for the 100 ms pause between two bots and the 100 ms before the view is renewed.
  await vi.advanceTimersByTimeAsync(500)
  return runtime
}

it('acts once a turn, and counts a hand once however many bots play it', async () => {
  const runtime = await play('a', 'b')
  // Both bots hear of the same handId, which the runtime keeps once.
  for (const one of lines) one.say({ type: 'hand_start', data: { handId: 'hand' } })
  lines[0]?.giveTurn(7)
  // The repeated turn replaces the action still being thought about, so one is sent. The second
  // bot sits in seat 1 and hears that seat 0 is to act, so it stays quiet.
  lines[0]?.giveTurn(7)
  lines[1]?.giveTurn(7)
  // More than the 1000 ms a bot thinks by default.
  await vi.advanceTimersByTimeAsync(2000)
  expect(lines.map((one) => one.acts())).toEqual([[7], []])
  expect(runtime.read()).toMatchObject({ hands: 1, connected: new Set(['a', 'b']) })
})

it('plays at a server of another make, which says little and everything twice', async () => {
  const runtime = await play('a')
  const [own] = lines
  // Without a handId the hand must still be counted, as the last check of this test shows.
  own?.say({ type: 'hand_start' })
  own?.say({ type: 'hole_cards', data: {} })
  own?.say({ type: 'game_state', data: { dealerSeat: 0 } })
  // Both names are read as the same message, so the second merely starts the thinking anew.
  for (const type of ['turn_update', 'your_turn']) own?.say({ type, data: { currentPlayerSeat: 0 } })
  await vi.advanceTimersByTimeAsync(2000)
  const signed = { tableId: 'table', playerId: 'a' }
  // The server gave no turn number, and JSON leaves out an undefined one, so the action carries
  // none.
  expect(own?.sent).toEqual([
    { type: 'subscribe', ...signed },
    { type: 'action', ...signed, actionType: expect.any(String), amount: expect.any(Number) },
  ])
  own?.say({
    type: 'hand_result',
    data: { winners: [{ playerId: 'a' }, { playerId: 'b', playerName: 'Б' }] },
  })
  // The text stands beside the type here, not inside data.
  own?.say({ type: 'error', message: 'Не ваш ход' })
  // The log gathers lines for 100 ms before read shows them.
  await vi.advanceTimersByTimeAsync(200)
  const told = log.read().map(({ message }) => message)
  // The winner without a name is shown by his id, and his missing amount counts as 0.
  expect(told.slice(-3)).toEqual([
    CASH_BOTS.won('a', 0),
    'Рука завершена. Победители: a, Б',
    'Ошибка a: Не ваш ход',
  ])
  expect(runtime.read()).toMatchObject({ hands: 1 })
})

it('comes back when its connection breaks on its turn, and ends with the others for good', async () => {
  const runtime = await play('a')
  lines[0]?.giveTurn(7)
  // The connection breaks before the thinking time is over, so the action must be dropped and not
  // sent on either line.
  lines[0]?.onclose?.({ code: 1006, reason: '' })
  await vi.advanceTimersByTimeAsync(1500)
  expect(lines[0]?.acts()).toEqual([])
  expect(lines[1]?.sent).toEqual([{ type: 'subscribe', tableId: 'table', playerId: 'a' }])
  lines[1]?.giveTurn(7)
  await vi.advanceTimersByTimeAsync(1500)
  expect(lines[1]?.acts()).toEqual([7])
  // This turn is still being thought about when the bots are switched off. The minute that follows
  // shows that neither its action nor a new connection comes.
  lines[1]?.giveTurn(8)
  runtime.disconnectAllBots()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(lines).toHaveLength(2)
  expect(lines[1]?.acts()).toEqual([7])
})

it('follows its player to another table, and leaves him to whoever takes him over', async () => {
  const runtime = await play('a', 'b')
  const move = { playerId: 'a', newTableId: 'other', newSeat: 3, tournamentId: 'cup' }
  // Every bot at the table hears of the move, but just the one it names may follow it.
  for (const one of lines) one.say({ type: 'player_moved', ...move })
  lines[1]?.onclose?.({ code: 4002, reason: 'Стол открыт в другом окне' })
  await vi.advanceTimersByTimeAsync(3000)
  // Anything the connection adds to the address after an & is cut off. Three lines mean that the
  // bot who was taken over didn't come back.
  expect(lines.map(({ address }) => address.split('&')[0])).toEqual(['table/a', 'table/b', 'other/a'])
  expect(runtime.read().connected).toEqual(new Set(['a']))
})
