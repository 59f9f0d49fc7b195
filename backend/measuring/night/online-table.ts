/*
 * Takes one seat at an online table and plays it over a WebSocket. Chips are bought by request
 * before the socket opens; after that the server's messages drive everything. The first table
 * state without a seat of his own makes him ask for one, and each turn of his seat is answered
 * after a random delay. `due`, kept from the latest state, decides what he answers.
 */
import { WebSocket } from 'ws'
import {
  type ActionType,
  type ClientMessage,
  POKER_PROTOCOL,
  type ServerMessage,
} from '../../../src/poker/protocol.ts'
import { LINE } from './asking.ts'
import type { Hall } from './hall.ts'
import type { Person } from './phone.ts'

const THOUGHT_MS = 2000
const CHIPS = 2000

/** Somebody who sits down at an online table and plays along, without ever raising. */
export async function sitDown(hall: Hall, { player, token }: Person, table: string, seat: number) {
  const ask = hall.askAs(token)
  await ask('rpc/buy_poker_chips', { p_table_id: table, p_player_id: player, p_amount: CHIPS })
  const address = `${hall.url.replace('http', 'ws')}/ws/poker?tableId=${table}&playerId=${player}`
  const socket = new WebSocket(address, [POKER_PROTOCOL, token], { headers: LINE })
  const say = (message: ClientMessage) =>
    socket.readyState === socket.OPEN && socket.send(JSON.stringify(message))
  let isLeaving = false
  let isSeated = false
  /** What it costs him to stay in the hand. */
  let due = 0

  socket.on('message', (data) => {
    const message = JSON.parse(String(data)) as ServerMessage
    // Messages without a state leave `due` as it was. With a current bet of 40 and 10 of his own
    // in, 30 is due.
    if ('state' in message) {
      const own = message.state.players.find(({ playerId }) => playerId === player)
      due = message.state.currentBet - (own?.betAmount ?? 0)
    }
    if (message.type === 'error') hall.note(`online table: ${message.error}`)
    if (message.type === 'table_state' && message.state.mySeat === null && !isSeated) {
      // Set on asking, not on being seated, so that further states arriving meanwhile don't send a
      // second request.
      isSeated = true
      say({ type: 'join_table', seatNumber: seat })
    }
    if (message.type !== 'turn_changed' || message.currentPlayerSeat !== seat) return
    const { turn } = message
    // He checks whenever it costs nothing; otherwise he folds about three times in ten and calls
    // the rest.
    const actionType: ActionType = due <= 0 ? 'check' : Math.random() < 0.3 ? 'fold' : 'call'
    // The answer carries the turn that was announced, not whichever is current when the delay
    // ends.
    setTimeout(() => say({ type: 'action', actionType, turn }), Math.random() * THOUGHT_MS)
  })
  socket.on('error', (error) => hall.note(`online table: ${error.message}`))
  socket.on('close', (code) => isLeaving || hall.note(`online table: closed with ${code}`))
  return () => {
    // Has to come before closing, or his own leaving would be noted as a lost connection.
    isLeaving = true
    socket.close()
  }
}
