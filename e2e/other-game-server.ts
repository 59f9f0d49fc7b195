import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import type { BrowserContext } from '@playwright/test'
import { type WebSocket, WebSocketServer } from 'ws'

interface Said {
  type: string
  tableId?: string
  playerId?: string
  playerName?: string
  seatNumber?: number
  buyIn?: number
  data?: { newChips?: number }
}

const CONFIG = { smallBlind: 10, bigBlind: 20, action_time_seconds: 60, time_bank_seconds: 30 }
const BOARD = ['2C', '10S', 'KD', '5H', '9C']

/**
 * A game server of another make: it has its own names for everything, knows no sub-protocol, says no more than it must,
 * and knows of its one guest what he tells it. Against him plays Boris; whatever the guest does, both are all in.
 */
export async function openOtherGameServer() {
  const server = new WebSocketServer({ port: 0, host: '127.0.0.1', handleProtocols: () => false })
  await once(server, 'listening')
  const address = `ws://127.0.0.1:${(server.address() as AddressInfo).port}/ws/poker`
  const heard: Said[] = []
  const guest = { id: '', name: '', seat_number: 0, stack: 0, status: 'active' }
  let line: WebSocket | undefined
  let tableId = ''
  let hands = 0
  let pot = 0

  const say = (type: string, members: object = {}) => line?.send(JSON.stringify({ type, ...members }))
  const table = (more: object = { phase: 'LOBBY' }) => {
    const rival = { id: 'boris', name: 'Борис', seat_number: guest.seat_number ? 0 : 1, stack: 9000 }
    return { config: CONFIG, players: guest.id ? [rival, guest] : [rival], ...more }
  }

  function deal() {
    hands++
    const hand = { current_hand_id: `hand ${hands}`, phase: 'Pre-Flop', button_seat: guest.seat_number }
    say('handStarted', { data: { state: table({ ...hand, pot: 30, current_bet: 20 }) } })
    say('deal', { data: { cards: ['10H', '10D'] } })
    const action_start_time = Math.floor(Date.now() / 1000)
    say('turn_changed', { current_player_seat: guest.seat_number, phase: 'preflop', action_start_time })
  }

  const answers: Record<string, (said: Said) => void> = {
    ping: () => say('pong'),
    get_state: () => say('state', { state: table() }),
    join_table({ playerId: id = '', playerName: name = '', seatNumber: seat_number = 0, buyIn: stack = 0 }) {
      Object.assign(guest, { id, name, seat_number, stack })
      say('joined_table', { state: table() })
      deal()
    },
    action() {
      pot = 2 * guest.stack
      guest.stack = 0
      const state = table({ phase: 'Pre-Flop', pot })
      say('action', { player_id: guest.id, action: 'all_in', amount: pot / 2, state })
      say('showdown_start')
      say('showdown_reveal', { data: { player_id: 'boris', hole_cards: ['AH', 'QS'] } })
      say('community_cards', { data: { cards: BOARD, phase: 'river', is_all_in_showdown: true } })
    },
    sit_in() {
      guest.status = 'active'
      say('player_sitting_in', { data: { player_id: guest.id } })
      deal()
    },
    tournament_rebuy({ data }) {
      guest.stack = data?.newChips ?? 0
      deal()
    },
  }

  server.on('connection', (socket, { url = '' }) => {
    line = socket
    tableId = new URL(url, address).searchParams.get('tableId') ?? ''
    say('subscribed', { state: table() })
    if (guest.id && guest.status === 'active') deal()
    socket.on('message', (data) => {
      const said: Said = JSON.parse(String(data))
      if (said.type !== 'ping') heard.push(said)
      if (!said.tableId || said.tableId === tableId) answers[said.type]?.(said)
    })
  })

  return {
    heard,
    /** The guest's line breaks in the middle of a hand, and he counts as lost until he says that he is back. */
    cutOff() {
      guest.status = 'disconnected'
      line?.terminate()
    },
    /** Ends a hand, after which the guest has the pot or nothing. */
    pay(isWon: boolean) {
      const winner = { id: isWon ? guest.id : 'boris', won_amount: pot }
      if (isWon) guest.stack = pot
      say('hand_end', { data: { result: { winner } } })
    },
    offerRebuy: () => say('rebuy_available', { player_id: guest.id, timeout_seconds: 300 }),
    breakTable: (next: string) => say('table_disbanded', { new_table_id: next }),
    /** Pages of this context play here, as if the site's own server had named this one. */
    invite: (context: BrowserContext) =>
      context.addInitScript((gameServerUrl) => {
        let given = {}
        Object.defineProperty(window, '__TAVRELLO__', {
          get: () => given,
          set: (settings: object) => {
            given = { ...settings, gameServerUrl }
          },
        })
      }, address),
    close() {
      for (const socket of server.clients) socket.terminate()
      server.close()
    },
  }
}
