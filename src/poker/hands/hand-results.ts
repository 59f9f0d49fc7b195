import dayjs from 'dayjs'
import { groupBy } from '@/core/group-by.ts'
import { sum } from '@/core/sum.ts'
import { maskBotNameById } from '../bots/nicknames.ts'
import type { HandHistoryItem } from './hand-record.ts'

export type HandResult = 'won' | 'lost' | 'folded' | 'void'

/** One hand, as whoever looks played it. */
export interface HandResultRow {
  id: string
  isTournament: boolean
  tableName: string | undefined
  handNumber: number
  timestamp: string
  communityCards: readonly string[]
  myCards: readonly string[]
  result: HandResult
  /** What the hand has brought or cost him. */
  gain: number
  pot: number
  playerCount: number
}

/** Where everybody folds to the only blind nothing is paid out, but he has won. */
export function withWinner(hand: HandHistoryItem): HandHistoryItem {
  const left = hand.players.filter(({ isFolded }) => !isFolded)
  const [last] = left
  if (hand.winners.length || hand.isVoid || !last || left.length > 1) return hand
  return { ...hand, winners: [{ playerId: last.playerId, playerName: last.playerName, amount: 0 }] }
}

export function buildHandHistoryRow(hand: HandHistoryItem, playerId: string): HandResultRow {
  const { id, handNumber, completedAt: timestamp, isVoid, communityCards, pot, players, winners } = hand
  const { isTournament, tableName } = hand
  const me = players.find((player) => player.playerId === playerId)
  const hasWon = winners.some((winner) => winner.playerId === playerId)
  return {
    id,
    isTournament,
    tableName,
    handNumber,
    timestamp,
    communityCards,
    pot,
    myCards: me?.holeCards ?? [],
    result: isVoid ? 'void' : hasWon ? 'won' : me?.isFolded ? 'folded' : 'lost',
    gain: me ? me.stackEnd - me.stackStart : 0,
    playerCount: players.length,
  }
}

/** A chip of a tournament is worth less than a diamond, whatever it was. */
const byMoney = (a: HandResultRow, b: HandResultRow) => Number(a.isTournament) - Number(b.isTournament)

/** Equal ones stay in the order in which they were read: the newest first. */
const ORDERS = {
  newest: (a, b) => b.timestamp.localeCompare(a.timestamp),
  oldest: (a, b) => a.timestamp.localeCompare(b.timestamp),
  biggest_pot: (a, b) => byMoney(a, b) || b.pot - a.pot,
  biggest_win: (a, b) => byMoney(a, b) || b.gain - a.gain,
} satisfies Record<string, (a: HandResultRow, b: HandResultRow) => number>

type HandOrder = keyof typeof ORDERS

export interface HandFilter {
  result: HandResult | 'all'
  order: HandOrder
  searched: string
}

export const filterRows = (rows: readonly HandResultRow[], { result, order, searched }: HandFilter) =>
  rows
    .filter((row) => result === 'all' || row.result === result)
    .filter(({ handNumber }) => String(handNumber).includes(searched.trim().replace('#', '')))
    .sort(ORDERS[order])

export interface HandDay {
  day: string
  rows: readonly HandResultRow[]
}

/** By the calendar of whoever looks, the newest day first; in a day the rows keep their order. */
export const groupByDay = (rows: readonly HandResultRow[]): HandDay[] =>
  [...groupBy(rows, ({ timestamp }) => dayjs(timestamp).format('YYYY-MM-DD'))]
    .map(([day, rows]) => ({ day, rows }))
    .sort((a, b) => b.day.localeCompare(a.day))

/** From the first hand to the last, in minutes. */
export function findSpan(rows: readonly HandResultRow[]) {
  const times = rows.map(({ timestamp }) => Date.parse(timestamp))
  return Math.round((Math.max(...times) - Math.min(...times)) / 60_000)
}

/** Diamonds of cash tables and chips of tournaments don't add up. */
export const partByMoney = (rows: readonly HandResultRow[]) =>
  [false, true]
    .map((isTournament) => ({ isTournament, rows: rows.filter((row) => row.isTournament === isTournament) }))
    .filter(({ rows }) => rows.length)

export const sumGains = (rows: readonly HandResultRow[]) => sum(rows.map(({ gain }) => gain))

export function summarise(all: readonly HandResultRow[]) {
  const rows = all.filter(({ result }) => result !== 'void')
  const won = rows.filter(({ result }) => result === 'won')
  return {
    hands: rows.length,
    winRate: rows.length ? (won.length / rows.length) * 100 : 0,
    gain: sumGains(rows),
    biggestWin: Math.max(0, ...won.map(({ gain }) => gain)),
    biggestPot: Math.max(0, ...rows.map(({ pot }) => pot)),
  }
}

/** The name under which the player sat at the table. */
export function nameIn({ players, winners }: HandHistoryItem, playerId: string | undefined) {
  const player = [...players, ...winners].find((one) => one.playerId === playerId)
  return player ? maskBotNameById(player.playerId, player.playerName) : 'Игрок'
}

const describe = (hand: HandHistoryItem, between: string, after = '') =>
  hand.winners
    .map(({ playerId, amount }) => `${nameIn(hand, playerId)}${between}${amount}${after}`)
    .join(', ')

/** A line for each hand, to be kept as a file. */
export const exportHands = (hands: readonly HandHistoryItem[]) =>
  hands
    .map((hand) => `Hand #${hand.handNumber} - Pot: ${hand.pot} - Winners: ${describe(hand, ' (', ')')}`)
    .join('\n\n')

/** One hand in a line, to be sent to somebody. */
export const describeHand = (hand: HandHistoryItem) =>
  `Hand #${hand.handNumber} - Pot: ${hand.pot} - ${describe(hand, ' wins ')}`
