import type { BotMessage, BotTurn, ServerMessage, Snapshot } from '../../src/poker/protocol.ts'
import type { Client } from './table/floor.ts'

/** How a turn looks from the recipient's seat, or from outside. */
export function turnFor(state: Snapshot, seat: number): BotTurn {
  const { players, mySeat, phase, pot, communityCards, currentBet, bigBlind } = state
  const me = players.find(({ seatNumber }) => seatNumber === mySeat)
  const myBet = me?.betAmount ?? 0
  return {
    currentPlayerSeat: seat,
    currentBet,
    callAmount: Math.min(Math.max(0, currentBet - myBet), me?.stack ?? 0),
    myBet,
    pot,
    phase,
    communityCards,
    playersInHand: players.filter(({ holeCards, isFolded }) => holeCards.length && !isFolded).length,
    isRaised: currentBet > (phase === 'preflop' ? bigBlind : 0),
  }
}

const stateOf = ({ players, dealerSeat, myCards }: Snapshot): BotMessage => ({
  type: 'game_state',
  data: {
    players: players.map(({ playerId: id, stack, seatNumber }) => ({ id, stack, seatNumber })),
    ...(dealerSeat !== null && { dealerSeat }),
    myCards,
  },
})

/** A message in the bots' words, at a table that was last seen like this. */
export function translate(message: ServerMessage, last: Snapshot | null): BotMessage[] {
  const seen = 'state' in message ? [stateOf(message.state)] : []
  switch (message.type) {
    case 'hand_started':
      return [...seen, { type: 'hand_start', data: { handId: message.state.handId } }]
    case 'cards_dealt':
      return [{ type: 'hole_cards', data: { cards: message.cards } }]
    case 'turn_changed':
      return last
        ? [{ type: 'turn_update', data: { ...turnFor(last, message.currentPlayerSeat), turn: message.turn } }]
        : []
    case 'hand_complete':
      return [...seen, message]
    case 'player_moved':
    case 'player_eliminated':
    case 'error':
    case 'pong':
    case 'players_reloaded':
      return [message]
    default:
      return seen
  }
}

/** From now on the client hears the bots' messages, and what it wants is pulled into what is possible. */
export function subscribeAsBot(client: Client) {
  const tell = client.tell as (message: BotMessage) => void
  let last: Snapshot | null = null
  client.isBot = true
  client.tell = (message) => {
    if ('state' in message) last = message.state
    for (const one of translate(message, last)) tell(one)
  }
}
