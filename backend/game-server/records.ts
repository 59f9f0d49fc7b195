import type { Tables } from '../../src/core/backend/database.types.ts'
import type { Missed, Positions } from './rules/blinds.ts'
import type { HandSetup } from './rules/hand.ts'

export interface Person {
  playerId: string
  name: string
  avatarUrl: string | null
  isBot: boolean
}

/** What the server remembers of a seat from hand to hand; what is missing is as with a newcomer. */
export interface SeatNotes {
  /** Seconds left in the time bank, and hands since it last grew. */
  timeBank?: number
  hands?: number
  /** Turns that ran out, one after the other. */
  missedTurns?: number
  /** The blinds that went by without him, how often, and since when he hasn't played. */
  missed?: Missed
  orbits?: number
  awaySince?: number
  /** He has been at a table of this tournament. */
  hasCome?: boolean
  /** He has the table of his tournament open. */
  isHere?: boolean
  /** The tournament's level at which the time bank last grew. */
  level?: number
  /** How he wants to come back: what he said this time, and always. */
  postDead?: boolean
  waitForBB?: boolean
  autoPostBlinds?: boolean
  /** The server plays here itself, so that others find a game. */
  isHouse?: boolean
}

export interface SeatRecord extends Person {
  readonly seat: number
  readonly stack: number
  readonly isOut: boolean
  readonly notes: SeatNotes
  /** Until then somebody who has lost everything in a tournament may buy himself in again. */
  rebuyUntil?: number | null
}

/** A table as it stands between two hands. */
export interface TableRecord extends Tables<'poker_tables'> {
  seats: SeatRecord[]
  /** Who had what role in the last hand; null before the first. */
  last: Positions | null
  tournament: {
    id: string
    name: string
    status: string
    level: number
    timeBankPerLevel: number
    /** No hand begins before. */
    dealsAt: number | null
  } | null
}

/** Somebody who is connected, as he was let in. */
export interface Admitted {
  number: number
  /** By the word of his token, which the backend has believed. */
  session?: string
  account?: string
  player?: string
  table_id: string
  is_admin: boolean
}

export interface Visitor {
  player: Person | null
  isAdmin: boolean
  /** Why he can't come to this table. */
  error: string | null
}

/** What a finished hand leaves behind; the database takes its columns from here. */
export interface HandRecord extends Partial<Omit<Tables<'poker_hands'>, 'setup'>> {
  /** What was put in beside blinds and antes, so that the hand can be replayed. */
  setup: Pick<HandSetup, 'bombPot' | 'straddles' | 'buttonAnte' | 'bigBlindAnte'> & {
    posts: { seat: number; live: number; dead: number }[]
  }
  players: Partial<Tables<'poker_hand_players'>>[]
  actions: Partial<Tables<'poker_actions'>>[]
  /** How long it takes until everybody has seen the end. */
  shown_ms: number
  seats: SeatUpdate[]
}

export interface SeatUpdate {
  player_id: string
  status: 'active' | 'sitting_out'
  notes: SeatNotes
}

export interface Backend {
  url: string
  /** Past all row rules. */
  serviceKey: string
  /** A visitor's, who proves nothing. */
  anonKey: string
}

const FIRST_WAIT_MS = 100
const LONGEST_WAIT_MS = 5000
/** A connection may have died without a word, and all tables wait for what was asked over it. */
const ANSWERED_WITHIN_MS = 10_000

/** The backend's procedures, which keep tables, seats and money. */
export function createRecords({ url, serviceKey, anonKey }: Backend, serverId: string) {
  const ask = (path: string, values: object, bearer: string, method = 'POST', line = '') =>
    fetch(`${url}/rest/v1/${path}`, {
      method,
      headers: {
        apikey: bearer === serviceKey ? serviceKey : anonKey,
        authorization: `Bearer ${bearer}`,
        'content-type': 'application/json',
        // So close to each other, packing takes longer than sending.
        'accept-encoding': 'identity',
        // What is asked for somebody counts for his own line.
        ...(line && { 'x-forwarded-for': line }),
      },
      body: JSON.stringify(values),
      signal: AbortSignal.timeout(ANSWERED_WITHIN_MS),
    })

  async function call<T>(procedure: string, values: object, bearer = serviceKey, line = ''): Promise<T> {
    const answer = await ask(`rpc/${procedure}`, values, bearer, 'POST', line)
    if (answer.ok) return (answer.status === 204 ? undefined : await answer.json()) as T
    const { message, code } = (await answer.json().catch(() => ({}))) as { message?: string; code?: string }
    // In each other's way, or away for a while: the same question may get an answer later.
    const isPassing = answer.status >= 500 || answer.status === 429 || /^(40|53|55|57)/.test(code ?? '')
    throw Object.assign(new Error(`${procedure}: ${message ?? answer.status}`), { isPassing })
  }

  /** Asks until the backend answers: only for what may safely happen twice. */
  async function insist<T>(procedure: string, values: object): Promise<T> {
    for (let wait = FIRST_WAIT_MS; ; wait = Math.min(wait * 2, LONGEST_WAIT_MS)) {
      try {
        return await call<T>(procedure, values)
      } catch (error) {
        // What fetch throws itself means that nobody answered.
        const isPassing = (error as { isPassing?: boolean }).isPassing ?? true
        if (!isPassing) throw error
        if (wait === LONGEST_WAIT_MS) console.warn('[Game server] the backend does not answer:', error)
        await new Promise((done) => setTimeout(done, wait))
      }
    }
  }

  const table = (id: string) => ({ p_table_id: id })
  const own = { p_server_id: serverId }
  return {
    /** Who somebody with this token is at the table. */
    enter: (token: string | null, tableId: string, playerId: string | null, line: string) =>
      call<Visitor>(
        'enter_poker_table',
        { ...table(tableId), p_player_id: playerId },
        token || anonKey,
        line,
      ),
    /** The numbers of those whom the backend would let in otherwise by now, or not at all. */
    findChanged: (visitors: Admitted[]) => call<number[]>('find_changed_visitors', { p_visitors: visitors }),
    /** The tables that are this server's, with the time of their last change, the end of a break and how many sit there. */
    tend: (address: string, wanted: string[]) =>
      call<Record<string, { changed: string; restsUntil: number | null; people: number }>>('tend_poker', {
        ...own,
        p_address: address,
        p_wanted: wanted,
      }),
    findServer: (id: string) => call<string | null>('find_poker_server', table(id)),
    read: (id: string) => insist<TableRecord | null>('read_poker_table', table(id)),
    /** Answers why he can't sit there; null is the seat that he has paid for. */
    seat: (id: string, playerId: string, seat: number | null) =>
      call<string | null>('seat_poker_player', { ...table(id), p_player_id: playerId, p_seat: seat }),
    leave: (id: string, playerId: string) =>
      insist<{ error: string | null; paid: number | null; is_waiting: boolean }>('leave_poker_table', {
        ...table(id),
        p_player_id: playerId,
      }),
    /** Why his seat was taken from him, for whenever he comes to read it; that is once. */
    noteFarewell: (id: string, playerId: string, text: string) =>
      insist<void>('note_poker_farewell', { ...table(id), p_player_id: playerId, p_text: text }),
    takeFarewell: (id: string, playerId: string) =>
      call<string | null>('take_poker_farewell', { ...table(id), p_player_id: playerId }),
    /** Chips for the next hand, out of the player's wallet. */
    buy: (id: string, playerId: string, amount: number) =>
      call<{ error: string | null }>('buy_poker_chips', {
        ...table(id),
        p_player_id: playerId,
        p_amount: amount,
      }),
    /** Null where another server has the table now. */
    openHand: (id: string) => insist<TableRecord | null>('open_poker_hand', { ...own, ...table(id) }),
    /** Null where the hand is void. */
    closeHand: (handId: string, result: HandRecord) =>
      insist<TableRecord | null>('close_poker_hand', { ...own, p_hand_id: handId, p_result: result }),
    async change(id: string, changes: Partial<Tables<'poker_tables'>>) {
      const answer = await ask(`poker_tables?id=eq.${id}`, changes, serviceKey, 'PATCH')
      if (!answer.ok) throw new Error(await answer.text())
    },
    /** Where somebody plays in a tournament; nowhere once he has his place in it. */
    findSeat: (tournamentId: string, playerId: string) =>
      call<{ table_id: string | null; seat_number: number | null; finish_position: number | null }>(
        'get_player_tournament_table',
        {
          p_tournament_id: tournamentId,
          p_player_id: playerId,
        },
      ),
    noteSeats: (id: string, seats: SeatUpdate[]) =>
      insist<void>('note_poker_seats', { ...table(id), p_seats: seats }),
    noteHands: (hands: Partial<Tables<'poker_hands'>>[]) =>
      call<void>('note_poker_hands', { p_hands: hands }),
  }
}

export type Records = ReturnType<typeof createRecords>
