import { sum } from '@/core/sum.ts'
import type { WatchedTable } from '../../protocol.ts'
import { entrantName } from '../../tournaments/play/entrant-name.ts'
import { findPrizes } from '../../tournaments/prizes.ts'
import type { OnlineEntry, OnlineTournament } from '../../tournaments/queries.ts'
import type { PlayedTable } from './queries.ts'

/** The result is stored first; then the table still turns over cards and shows the winner for about this long. */
const SHOWN_MS = 15_000

const isOver = ({ hand }: PlayedTable, now: number) =>
  !hand || (hand.completed_at !== null && Date.parse(hand.completed_at) + SHOWN_MS < now)

/** The table whose hand is watched: the newest that is still played, otherwise the last while its end is shown. */
export function findWatched(tables: readonly PlayedTable[], now: number): PlayedTable | undefined {
  const rank = ({ hand }: PlayedTable) => `${hand?.completed_at ? 0 : 1} ${hand?.created_at}`
  return tables
    .filter((table) => !isOver(table, now))
    .reduce<PlayedTable | undefined>(
      (first, table) => (first && rank(first) >= rank(table) ? first : table),
      undefined,
    )
}

export interface LiveAction {
  id: string
  playerName: string
  actionType: string
  amount: number
}

export interface LiveEntrant {
  player_id: string
  player_name: string
  avatarUrl: string | null
  /** With what he has put into the pot, until the hand is won. */
  chips: number
  /** Set once everybody may see them. */
  holeCards?: string[]
  /** He holds cards. */
  isDealtIn: boolean
  currentBet: number
  isFolded: boolean
  isAllIn: boolean
  isActing?: boolean
  position?: 'D' | 'SB' | 'BB'
  lastAction?: string
  lastActionAmount: number
}

type Entry = Pick<OnlineEntry, 'player_id' | 'player' | 'status' | 'chips' | 'table_id'>

function positionOf(seat: number | undefined, { dealer, smallBlind, bigBlind }: WatchedTable) {
  if (seat === dealer) return 'D'
  if (seat === smallBlind) return 'SB'
  return seat === bigBlind ? 'BB' : undefined
}

function toEntrant(entry: Entry, tables: readonly PlayedTable[], watched?: PlayedTable): LiveEntrant {
  const table = tables.find(({ id }) => id === entry.table_id)
  const { live_seats: seats, live_table: live } = table?.hand ?? {}
  const seat = seats?.find(({ playerId }) => playerId === entry.player_id)
  const number = seat?.seat
  const last = seat && live?.actions.find((action) => action.seat === number)
  return {
    player_id: entry.player_id,
    player_name: entrantName(entry),
    avatarUrl: entry.player?.avatar_url ?? null,
    chips: seat ? seat.stack + seat.total : entry.chips,
    holeCards: seat?.cards,
    isDealtIn: Boolean(seat) && !seat?.isFolded,
    currentBet: seat?.bet ?? 0,
    isFolded: seat?.isFolded ?? false,
    isAllIn: Boolean(seat && !seat.isFolded && !seat.stack && seat.total),
    // Every table has an acting player and a button: only those of the watched hand are marked.
    ...(seat &&
      live &&
      table === watched && { isActing: live.toAct === number, position: positionOf(number, live) }),
    lastAction: last?.action,
    lastActionAmount: last?.amount ?? 0,
  }
}

/** Those still in, with what they do in the hands that are to be seen; the largest stack first. */
export function readEntrants(
  entries: readonly Entry[],
  tables: readonly PlayedTable[],
  now: number,
): LiveEntrant[] {
  const seen = tables.filter((table) => !isOver(table, now))
  const watched = findWatched(tables, now)
  return entries
    .filter(({ status }) => status === 'playing')
    .map((entry) => toEntrant(entry, seen, watched))
    .sort((one, other) => other.chips - one.chips)
}

/** What has been done in a table's hand, the newest first. */
export const readActions = (table: PlayedTable | undefined, entries: readonly Entry[]): LiveAction[] =>
  (table?.hand?.live_table?.actions ?? []).map(({ seat, action, amount }, index, { length }) => {
    const playerId = table?.hand?.live_seats?.find((one) => one.seat === seat)?.playerId
    const entry = entries.find(({ player_id }) => player_id === playerId)
    return {
      id: `${table?.hand?.id} ${length - index}`,
      playerName: entry ? entrantName(entry) : 'Игрок',
      actionType: action,
      amount,
    }
  })

type Pool = Pick<OnlineTournament, 'payouts' | 'prize_pool' | 'guaranteed_prize_pool' | 'tickets_for_top'>

const LEAST_PAID = 3
const PAID_SHARE = 0.15

/** How many places win a prize, and which prize the last of them wins. */
export function findBubble(tournament: Pool, playersLeft: number) {
  const prizes = findPrizes(tournament, playersLeft)
  return {
    bubblePosition: prizes.length || Math.max(LEAST_PAID, Math.floor(PAID_SHARE * playersLeft)),
    prizeForBubble: prizes.at(-1),
  }
}

export function findAverage(entrants: readonly LiveEntrant[]) {
  const stacks = entrants.map(({ chips }) => chips)
  return Math.round(sum(stacks) / (stacks.filter(Boolean).length || 1))
}
