import { sum } from '@/core/sum.ts'
import { counted, formatNumber } from '@/ui/format.ts'
import type { OnlineTournament } from './queries.ts'

/** Entries to live tournaments by place, for so many places. */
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

export interface Prize {
  position: number
  percentage: number
  /** Diamonds. */
  amount: number
  tickets: number
}

/** In diamonds, as it is now. */
export const poolOf = (tournament: Pick<OnlineTournament, 'prize_pool' | 'guaranteed_prize_pool'>) =>
  Math.max(tournament.prize_pool, tournament.guaranteed_prize_pool)

type Tournament = Pick<
  OnlineTournament,
  'payouts' | 'prize_pool' | 'guaranteed_prize_pool' | 'tickets_for_top'
>

/** What each place brings; until the end, of the pool as it is now. Without a pool only tickets count. */
export function findPrizes(tournament: Tournament): Prize[] {
  const pool = poolOf(tournament)
  const payouts = pool ? tournament.payouts : []
  const tickets = ticketsFor(tournament.tickets_for_top)
  const amounts = payouts.map(({ amount, percentage }) => amount ?? Math.floor((pool * percentage) / 100))
  // Odd diamonds are the winner's.
  if (payouts[0]?.amount === null) amounts[0] = pool - sum(amounts.slice(1))
  return Array.from({ length: Math.max(payouts.length, tickets.length) }, (_, index) => {
    return {
      position: index + 1,
      percentage: payouts[index]?.percentage ?? 0,
      amount: amounts[index] ?? 0,
      tickets: tickets[index] ?? 0,
    }
  })
}

/** What so many players still play for: whoever is out has taken the lower prizes with him. */
export const poolLeft = (tournament: Tournament, players: number) =>
  sum(
    findPrizes(tournament)
      .slice(0, players)
      .map(({ amount }) => amount),
  )

export const formatPrize = ({ amount, tickets }: Pick<Prize, 'amount' | 'tickets'>) =>
  [amount > 0 && `${formatNumber(amount)} 💎`, tickets > 0 && counted(tickets, TICKET_ENTRIES)]
    .filter(Boolean)
    .join(' + ')
