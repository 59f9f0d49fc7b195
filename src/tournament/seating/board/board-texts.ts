import type { Message } from '@/core/writing/messages.ts'
import { counted } from '@/ui/text/format.ts'
import type { BalanceAnalysis } from '../seats/balancing.ts'
import type { SeatingTable } from '../seats/seats.ts'

/** What a board plans before it is stored. */
export type PlanKind = 'seatAll' | 'seatLate' | 'balance' | 'breakTable' | 'finalTable'

/** What the director can do to the whole seating once players sit. */
export type BoardAction =
  'seatLate' | 'balance' | 'reseat' | 'openNewTable' | 'rankPlayers' | 'finalTable' | 'clear'

/** A stored plan, for the words about it. */
export interface Seated {
  /** Players who were given a seat. */
  players: number
  /** Players at each table in use. */
  tableSizes: number[]
}

/** What stands on a table beside its players. */
export interface TableTexts {
  name: (table: number) => string
  finalName: string
  /** Below the name of the final table. */
  finalRound?: string
  /** Behind the number of players and seats. */
  players?: string
  /** Marks the table that should be broken. */
  advised: string
  freeSeat: string
  foot: (table: SeatingTable) => (string | false)[]
}

interface Wording {
  done: (seated: Seated) => Message
  failed: string
}

/** What a board calls its actions and says about them. Boards differ in these words more than in what they do. */
export interface BoardTexts {
  title: string
  table: TableTexts
  /** Heads those who are out. */
  eliminated?: string
  /** In the order of the panel. */
  actions: readonly (readonly [action: BoardAction, label: string, about?: string])[]
  plans: Record<PlanKind, Wording>
  allSeated: Message
  balanced: (tables: number) => Message
  /** Why the tables should be balanced; the moves follow. */
  unbalanced: (analysis: BalanceAnalysis) => Message
  /** Said beside them, for so many players. */
  recommended?: (players: number) => Message
  /** Said below them. */
  balanceNote?: string
  /** What carries the moves out. */
  applyMoves?: string
  /** The others have too few free seats for a table's players. */
  cannotBreak: (needed: number, available: number) => readonly [title: string, text: string]
  ranked: Message
}

export const TABLES = ['стол', 'стола', 'столов'] as const

export const SEATS = ['место', 'места', 'мест'] as const

/** «за 3 стола». */
export const atTables = ({ length }: readonly number[]) => `за ${counted(length, TABLES)}`

export const SEATED = ['игрок рассажен', 'игрока рассажено', 'игроков рассажено'] as const
