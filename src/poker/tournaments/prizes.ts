import { sum } from '@/core/sum.ts'
import { formatRps } from '@/tournament/record/money.ts'
import { counted, formatNumber } from '@/ui/text/format.ts'
import type { OnlineEntry, OnlineTournament } from './queries.ts'

/** How the pool is shared, in per cent, from so many entrants on. */
export const SHARES: readonly [entrants: number, shares: readonly number[]][] = [
  [50, [35, 25, 15, 10, 8, 7]],
  [30, [40, 30, 20, 10]],
  [20, [50, 30, 20]],
  [10, [60, 40]],
  [2, [100]],
]

/** Nobody plays alone: who comes first reads what two would play for. */
const sharesFor = (entrants: number) => SHARES.find(([least]) => Math.max(entrants, 2) >= least)?.[1] ?? []

/**
 * Entries to live tournaments by place, for so many places. Whoever makes a tournament sees them before it is stored, so the
 * rule stands here as well as in `app.issue_online_tickets`: `prizes.test.ts` of the schema holds the two together.
 */
const TICKETS: Record<number, number[]> = {
  0: [],
  1: [1],
  2: [2, 1],
  3: [3, 2, 1],
  4: [4, 3, 2, 1],
  5: [5, 4, 3, 2, 1],
  6: [5, 4, 3, 2, 1, 1],
}

export const ticketsFor = (places: number) => TICKETS[places] ?? [3, 2, 1]

export const TICKET_ENTRIES = ['вход', 'входа', 'входов'] as const

/** So many diamonds that somebody wins are a point of his rating, too. */
export const DIAMONDS_A_POINT = 50

export const pointsFor = (diamonds: number) => Math.floor(diamonds / DIAMONDS_A_POINT)

/** Where heads are hunted, half of an entry lies on that of whoever has paid it. Nothing elsewhere. */
export function formatBounty({
  tournament_format: format,
  buy_in,
}: Pick<OnlineTournament, 'tournament_format' | 'buy_in'>) {
  const bounty = ['pko', 'knockout', 'bounty'].includes(format) ? Math.floor(buy_in / 2) : 0
  if (!bounty) return ''
  return `${formatNumber(bounty)} 💎${format === 'pko' ? ': 50% за КО, 50% на ваш баунти' : ' за каждого'}`
}

interface Won {
  /** Diamonds. */
  amount: number
  /** Of the rating. */
  points: number
  /** Entries to live tournaments. */
  tickets: number
}

export interface Prize extends Won {
  position: number
  percentage: number
}

/** In diamonds, as it is now. */
export const poolOf = (tournament: Pick<OnlineTournament, 'prize_pool' | 'guaranteed_prize_pool'>) =>
  Math.max(tournament.prize_pool, tournament.guaranteed_prize_pool)

interface Tournament
  extends Pick<OnlineTournament, 'prize_pool' | 'guaranteed_prize_pool' | 'tickets_for_top'> {
  /** Before the start there are none, and lists don't read them. */
  payouts?: Pick<OnlineTournament['payouts'][number], 'percentage' | 'amount'>[]
}

/** What each place brings; until the end, of the pool as it is now. Without a pool only tickets count. */
export function findPrizes(tournament: Tournament, entrants: number): Prize[] {
  const pool = poolOf(tournament)
  const stored = tournament.payouts?.length ? tournament.payouts : undefined
  const payouts = stored ?? sharesFor(entrants).map((percentage) => ({ percentage, amount: null }))
  const paid = pool ? payouts : []
  const tickets = ticketsFor(tournament.tickets_for_top)
  const amounts = paid.map(({ amount, percentage }) => amount ?? Math.floor((pool * percentage) / 100))
  // Odd diamonds are the winner's.
  if (paid[0]?.amount === null) amounts[0] = pool - sum(amounts.slice(1))
  return Array.from({ length: Math.max(paid.length, tickets.length) }, (_, index) => {
    const amount = amounts[index] ?? 0
    return {
      position: index + 1,
      percentage: paid[index]?.percentage ?? 0,
      amount,
      points: pointsFor(amount),
      tickets: tickets[index] ?? 0,
    }
  })
}

/** What all places bring together. */
function sumPrizes(tournament: Tournament, entrants: number): Won {
  const prizes = findPrizes(tournament, entrants)
  const total = (kind: keyof Won) => sum(prizes.map((prize) => prize[kind]))
  return { amount: total('amount'), points: total('points'), tickets: total('tickets') }
}

export const findPointsPool = (tournament: Tournament, entrants: number) =>
  sumPrizes(tournament, entrants).points

/** What so many players still play for: whoever is out has taken the lower prizes with him. */
export const poolLeft = (tournament: Tournament, players: number) =>
  sum(
    findPrizes(tournament, players)
      .slice(0, players)
      .map(({ amount }) => amount),
  )

const tellWon = ({ amount, points, tickets }: Won) =>
  [
    amount > 0 ? `${formatNumber(amount)} 💎` : '',
    points > 0 ? formatRps(points) : '',
    tickets > 0 ? `${counted(tickets, TICKET_ENTRIES)} на офлайн` : '',
  ].filter(Boolean)

export const formatPrize = (won: Won) => tellWon(won).join(' + ')

/** What somebody has won with his place; entries to live tournaments are given at the end. */
export const formatWon = (
  { tickets_for_top, finished_at }: Pick<OnlineTournament, 'tickets_for_top' | 'finished_at'>,
  { prize_amount: amount, finish_position: place }: Pick<OnlineEntry, 'prize_amount' | 'finish_position'>,
) =>
  formatPrize({
    amount,
    points: pointsFor(amount),
    tickets: (finished_at && place && ticketsFor(tickets_for_top)[place - 1]) || 0,
  })

function tellPrizes(tournament: Tournament, entrants: number) {
  const told = tellWon(sumPrizes(tournament, entrants))
  return told.length ? told : ['Без призов']
}

/** All that a tournament pays for places. */
export const formatPrizes = (tournament: Tournament, entrants: number) =>
  tellPrizes(tournament, entrants).join(' + ')

/** Beside the points: what else it pays. */
export const formatOtherPrizes = (tournament: Tournament, entrants: number) =>
  formatPrize({ ...sumPrizes(tournament, entrants), points: 0 })

/** The same among other figures: what comes first is large, the rest its note. */
export function prizesFigure(tournament: Tournament, entrants: number) {
  const [first, ...others] = tellPrizes(tournament, entrants)
  return ['Призы', first, others.join(' + ')] as const
}
