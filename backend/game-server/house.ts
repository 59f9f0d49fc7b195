import { decideBotAction, getPositionFromSeat } from '../../src/poker/bots/bot-strategy.ts'
import type { Snapshot } from '../../src/poker/protocol.ts'
import { turnFor } from './bots.ts'
import type { Incoming } from './incoming.ts'
import type { Client } from './table/floor.ts'
import type { Means } from './table/means.ts'
import type { Table } from './table/table.ts'

const SHORTEST_THOUGHT_MS = 1000
const MOST_ADDED_MS = 1000
/** Added for each per cent of doubt when he puts chips in. */
const MS_OF_DOUBT = 40
const FULL_STACK = 100

interface HousePlayer {
  playerId: string
  /** Pays for new chips, where they cost something. */
  buy?(amount: number): Promise<unknown>
}

/** Sits a player down whom the server plays itself: he sees what any client sees, and may do no more. */
export function enterHousePlayer(
  table: Table,
  { playerId, buy }: HousePlayer,
  { clock, draw }: Pick<Means, 'clock' | 'draw'>,
) {
  const aggression = 30 + draw(50)
  let state: Snapshot | null = null

  function decide(seen: Snapshot, seat: number, turn: number) {
    const me = seen.players.findIndex(({ seatNumber }) => seatNumber === seat)
    const dealer = seen.players.findIndex(({ seatNumber }) => seatNumber === seen.dealerSeat)
    const { communityCards, isRaised, ...inputs } = turnFor(seen, seat)
    const decision = decideBotAction(
      {
        ...inputs,
        aggression,
        holeCards: seen.myCards,
        board: communityCards,
        stack: seen.players[me]?.stack ?? 0,
        position: getPositionFromSeat(me, Math.max(dealer, 0), seen.players.length),
        isFacingRaise: isRaised,
      },
      () => draw(1000) / 1000,
    )
    const { amount = 0, confidence } = decision
    // He is there for a game: the fewer play, the more of what nobody has raised he looks at.
    const isCheap = inputs.phase === 'preflop' && !isRaised && draw(2 * seen.players.length) < 3
    const action = decision.action === 'fold' && isCheap ? 'call' : decision.action
    const actionType = action === 'raise' && !inputs.currentBet ? 'bet' : action
    const doubt = action === 'fold' || action === 'check' ? 0 : 100 - confidence
    const thought = SHORTEST_THOUGHT_MS + draw(MOST_ADDED_MS) + doubt * MS_OF_DOUBT
    clock.after(thought, () => say({ type: 'action', actionType, amount, turn }))
  }

  const client: Client = {
    playerId,
    isAdmin: false,
    expiresAt: Number.POSITIVE_INFINITY,
    isBot: true,
    isHouse: true,
    tell(message) {
      if ('state' in message) state = message.state
      if (!state) return
      if (message.type === 'turn_changed' && message.currentPlayerSeat === state.mySeat)
        decide(state, state.mySeat, message.turn)
      const me = state.players.find((player) => player.playerId === playerId)
      if (message.type === 'table_state' && me?.status === 'sitting_out') say({ type: 'sit_in' })
      if (message.type === 'hand_complete' && me && !me.stack)
        buy?.(FULL_STACK * state.bigBlind).catch((error) => console.warn('[Game server] house:', error))
    },
    // An administrator plays for him now: he looks on, and comes back when that one leaves.
    close() {
      table.leave(client)
      const onlooker: Client = {
        ...client,
        playerId: null,
        tell(message) {
          if (message.type !== 'player_disconnected' || message.data.playerId !== playerId) return
          table.leave(onlooker)
          table.enter(client)
        },
        close: () => table.leave(onlooker),
      }
      table.enter(onlooker)
    },
  }
  const say = (message: Incoming) => table.hear(client, message)
  table.enter(client)
}
