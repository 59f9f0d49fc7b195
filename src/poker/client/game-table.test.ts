/*
 * Checks the exact JSON that a table's methods put on the wire, through a real connection over a
 * fake socket. The cases share one table and one list of sent messages. The clock never fires, so
 * no timeout or regular ping interferes.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { createGameTable, type GameTable } from './game-table.ts'

const sent: object[] = []
vi.stubGlobal(
  'WebSocket',
  class {
    /**
     * A message goes out only while the socket's state equals this constant.
     */
    static OPEN = 1
    readyState = 1
    send = (text: string) => sent.push(JSON.parse(text))
    close() {}
  },
)
afterAll(() => vi.unstubAllGlobals())

const table = createGameTable({
  tableId: 'table',
  playerId: 'anna',
  playerName: 'Анна',
  address: 'ws://test?',
  clock: { now: () => 0, after: () => () => {} },
  readToken: async () => null,
  marker: { has: () => false, set() {}, remove() {} },
})

const place = { tableId: 'table', playerId: 'anna' }

it.each<[(game: GameTable) => unknown, object]>([
  [
    (game) => game.joinTable(3, 400),
    { type: 'join_table', ...place, playerName: 'Анна', seatNumber: 3, buyIn: 400 },
  ],
  [(game) => game.raise(60), { type: 'action', ...place, actionType: 'bet', amount: 60 }],
  [(game) => game.sitOut(), { type: 'sit_out', ...place }],
  [(game) => game.sitIn(), { type: 'sit_in', ...place, data: { postDead: false, waitForBB: false } }],
  [
    (game) => game.setAutoPostBlinds(true),
    { type: 'set_auto_post_blinds', ...place, data: { enabled: true } },
  ],
  [(game) => game.addChips(200), { type: 'add_chips', ...place, data: { amount: 200 } }],
  [
    (game) => game.tournamentRebuy('cup', 5000),
    { type: 'tournament_rebuy', tournamentId: 'cup', playerId: 'anna', data: { newChips: 5000 } },
  ],
  [(game) => game.sendChatMessage('Привет'), { type: 'chat', ...place, message: 'Привет' }],
])('says %s as every game server understands it', async (say, message) => {
  // Opens a socket for the first case only; later calls find it there and return.
  await table.connect()
  sent.length = 0
  say(table)
  // A ping follows each message and carries no place. Fields left undefined, such as the turn,
  // vanish in JSON.
  expect(sent).toEqual([message, { type: 'ping' }])
})
