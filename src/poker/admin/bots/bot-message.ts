/*
 * Turns a raw server frame into a typed message for a bot, or undefined when the type is unknown
 * or its reader gives nothing. readBotMessage settles the type through ALIASES, then lets the
 * reader of that name in MESSAGES pick out the fields. Most gaps are filled with defaults, so
 * later code needs few checks of its own.
 */
import {
  cards,
  type Fields,
  flag,
  isSource,
  listOf,
  NEEDED,
  number,
  type Read,
  type Source,
  shape,
  text,
} from '../../client/state/reading.ts'
import type { BotTurn, TablePhase } from '../../protocol.ts'

// What a bot takes of each frame. Other game servers leave out what they think is known, or call it otherwise.

/** Its number goes back with the action, where the server gives one. */
export type ToldTurn = BotTurn & { turn?: number }

/**
 * Zero players in hand is treated like a missing number. The two optional fields have no fixed
 * default, because turn works them out from the bets.
 */
const TURN: Fields<Omit<ToldTurn, 'callAmount' | 'isRaised'> & { callAmount?: number; isRaised?: boolean }> =
  {
    currentPlayerSeat: [number, NEEDED],
    currentBet: [number, 0],
    callAmount: [number, undefined],
    myBet: [number, 0],
    pot: [number, 0],
    phase: [text as Read<TablePhase>, 'preflop'],
    communityCards: [cards, []],
    playersInHand: [(value) => number(value) || undefined, 2],
    isRaised: [flag, undefined],
    turn: [number, undefined],
  }

const turn: Read<ToldTurn> = (value) => {
  const told = shape(TURN)(value)
  if (!told) return undefined
  // The order matters, as the second default reads the first. With currentBet 40 and myBet 10, a
  // missing callAmount becomes 30 and a missing isRaised becomes true; with equal bets they are 0
  // and false.
  const { callAmount = Math.max(0, told.currentBet - told.myBet), isRaised = callAmount > 0 } = told
  return { ...told, callAmount, isRaised }
}

interface Sitter {
  id: string
  stack: number
  seatNumber: number
}

interface BotWinner {
  playerId: string
  playerName: string
  amount: number
}

const MESSAGES = {
  game_state: shape<{ players: Sitter[]; dealerSeat?: number; myCards: string[] }>({
    players: [listOf(shape<Sitter>({ id: [text, NEEDED], stack: [number, 0], seatNumber: [number, 0] })), []],
    dealerSeat: [number, undefined],
    myCards: [cards, []],
  }),
  hand_start: shape<{ handId: string | null }>({ handId: [text, null] }),
  hole_cards: shape<{ cards: string[] }>({ cards: [cards, []] }),
  turn_update: turn,
  hand_complete: shape<{ winners: BotWinner[] }>({
    winners: [
      listOf((value) => {
        const winner = shape<BotWinner>({
          playerId: [text, NEEDED],
          playerName: [text, ''],
          amount: [number, 0],
        })(value)
        // An empty name falls back to the id, so that the list of winners in the log has no
        // blanks.
        return winner && { ...winner, playerName: winner.playerName || winner.playerId }
      }),
      [],
    ],
  }),
  player_moved: shape<{ playerId: string; newTableId: string; newSeat: number }>({
    playerId: [text, NEEDED],
    newTableId: [text, NEEDED],
    newSeat: [number, 0],
  }),
  player_eliminated: shape<{ playerId: string }>({ playerId: [text, NEEDED] }),
  error: shape<{ message: string }>({ message: [text, '', 'error'] }),
}

type Type = keyof typeof MESSAGES
type HeardByBot = {
  /**
   * Indexing the mapped type by Type gives a union in which the type decides the data, so a switch
   * on the type narrows both.
   */
  [One in Type]: { type: One; data: NonNullable<ReturnType<(typeof MESSAGES)[One]>> }
}[Type]

const ALIASES: Record<string, string> = { your_turn: 'turn_update', hand_result: 'hand_complete' }

export function readBotMessage(frame: Source): HeardByBot | undefined {
  const type = ALIASES[String(frame.type)] ?? String(frame.type)
  // A plain lookup would also find inherited names such as toString and call them as readers.
  if (!Object.hasOwn(MESSAGES, type)) return undefined
  // Fields may stand beside the type or inside data; where both have one, the inner one wins. A
  // frame without data adds nothing here, since spreading false gives no fields.
  const data = MESSAGES[type as Type]({ ...frame, ...(isSource(frame.data) && frame.data) })
  return data && ({ type, data } as HeardByBot)
}
