import { sum } from '@/core/sum.ts'

interface Ticket {
  status: string
  entry_count: number
  expires_at: string | null
}

export type TicketState = 'active' | 'used' | 'expired'

/** A stored status may be behind: nothing happens to a ticket at the moment when it runs out. */
export function getTicketState({ status, entry_count, expires_at }: Ticket, now: number): TicketState {
  if (status === 'used' || entry_count <= 0) return 'used'
  const hasExpired = expires_at !== null && Date.parse(expires_at) <= now
  return status === 'active' && !hasExpired ? 'active' : 'expired'
}

export const countActiveTickets = (tickets: readonly Ticket[] = [], now: number) =>
  tickets.filter((ticket) => getTicketState(ticket, now) === 'active').length

export const countTicketEntries = (tickets: readonly Ticket[], now: number) =>
  sum(tickets.map((ticket) => (getTicketState(ticket, now) === 'active' ? ticket.entry_count : 0)))
