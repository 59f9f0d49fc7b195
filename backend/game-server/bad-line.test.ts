import { afterEach, expect, it, vi } from 'vitest'
import { createGameTable } from '../../src/poker/client/game-table.ts'
import type { Clock } from './clock.ts'
import { checkEvening, playAtTable, publicView } from './evening-player.ts'
import { readIncoming } from './incoming.ts'
import type { Client } from './table/floor.ts'
import type { Table } from './table/table.ts'
import { openTestTable } from './testing.ts'

afterEach(() => vi.unstubAllGlobals())

const between = (from: number, to: number) => from + Math.random() * (to - from)

/** What lies between a phone and the server: 50 to 2,000 ms, and now and then 20 seconds in which nothing passes. */
function createBadLine(clock: Clock) {
  let openAgainAt = 0
  let isBad = true
  const cut = () => {
    // Each cut plans the next one 20 to 120 seconds ahead. After mending, the cut still pending
    // returns early, which ends the chain.
    clock.after(between(20_000, 120_000), () => {
      if (!isBad) return
      openAgainAt = clock.now() + 20_000
      cut()
    })
  }
  cut()
  return {
    mend() {
      isBad = false
      openAgainAt = 0
    },
    /** One direction: what was sent first arrives first. */
    openWay() {
      let last = 0
      return (work: () => void) => {
        // Taking the latest of the three times keeps the order. If one message is due at 1,900 ms
        // and the next, sent at 100 ms, draws a delay of 50, it waits until 1,900 instead of
        // arriving at 150.
        last = Math.max(last, openAgainAt, clock.now() + (isBad ? between(50, 2000) : 50))
        clock.after(last - clock.now(), work)
      }
    },
  }
}

type Line = ReturnType<typeof createBadLine>

const socketsTo = (table: Table, lines: Map<string, Line>) =>
  class {
    static OPEN = 1
    readyState = 0
    onopen?: () => void
    onmessage?: (event: { data: string }) => void
    onclose?: (event: { code: number; reason: string }) => void
    private toServer: (work: () => void) => void
    private client: Client

    constructor(address: string) {
      const named = new URL(address).searchParams
      const playerId = named.get('playerId') ?? ''
      const line = lines.get(playerId) as Line
      const toPhone = line.openWay()
      this.toServer = line.openWay()
      this.client = {
        playerId,
        isAdmin: false,
        window: named.get('window') ?? '',
        attempt: Number(named.get('attempt')),
        expiresAt: Number.POSITIVE_INFINITY,
        tell: (message) => {
          // Written out at once, so the phone gets the message as it was when sent, even if the
          // object changes on the way.
          const data = JSON.stringify(message)
          toPhone(() => this.onmessage?.({ data }))
        },
        close: (code, reason) => {
          // The table loses the client immediately, while the phone learns of it only after the
          // line's delay.
          table.leave(this.client)
          toPhone(() => {
            this.readyState = 3
            this.onclose?.({ code, reason })
          })
        },
      }
      // Opening takes a full trip there and back. The news of it is queued before the client
      // enters, so whatever the table tells him on entering arrives after onopen.
      this.toServer(() => {
        toPhone(() => {
          // A phone that closed the socket in the meantime has state 3 and must not be opened
          // again.
          if (this.readyState) return
          this.readyState = 1
          this.onopen?.()
        })
        table.enter(this.client)
      })
    }

    send(text: string) {
      this.toServer(() => {
        const message = readIncoming(text)
        if (message) table.hear(this.client, message)
      })
    }

    /**
     * The phone counts as closed at once, but the table keeps the client until the news gets
     * through.
     */
    close() {
      this.readyState = 3
      this.toServer(() => table.leave(this.client))
    }
  }

it('shows everybody the same evening over a bad line, and does nothing that nobody wanted', async () => {
  const { clock, table, records } = openTestTable(
    {
      straddle_enabled: true,
      run_it_twice_enabled: true,
      bomb_pot_enabled: true,
      bomb_pot_double_board: true,
    },
    1000,
  )
  const names = ['a', 'b', 'c', 'd', 'e', 'f']
  const lines = new Map(names.map((name) => [name, createBadLine(clock)]))
  vi.stubGlobal('WebSocket', socketsTo(table, lines))
  const people = Object.fromEntries(
    names.map((playerId, seat) => {
      let isKnown = false
      const game = createGameTable({
        clock,
        tableId: 'table',
        playerId,
        address: `ws://test?playerId=${playerId}`,
        readToken: async () => 'token',
        marker: {
          has: () => isKnown,
          set: () => {
            isKnown = true
          },
          remove() {},
        },
      })
      game.connect()
      const sit = () => {
        // Asks again every five seconds until a seat shows up in the view. The check is for a
        // number because seat 0 is falsy.
        if (typeof game.getView().tableState?.mySeat === 'number') return
        game.joinTable(seat)
        clock.after(5000, sit)
      }
      clock.after(5000, sit)
      return [playerId, playAtTable(game, clock)]
    }),
  )

  while (records.hands.length < 100) await clock.pass(60_000)
  checkEvening(people, records.hands)

  // Whatever went wrong on the way, in the end all see the same table.
  for (const line of lines.values()) line.mend()
  await clock.pass(60_000)
  const views = () => new Set(Object.values(people).map(({ table }) => publicView(table.getView())))
  // Even a mended line takes 50 ms, so one look may catch an update that has reached only some of
  // them; the clock moves on until the views match.
  while (views().size > 1) await clock.pass(100)
  expect(views().size).toBe(1)
})
