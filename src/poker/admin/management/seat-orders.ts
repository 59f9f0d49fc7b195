/*
 * Reads the changes to seats and stacks that wait in one tournament, oldest first, and puts a
 * single one into words. The type of an order is taken from the query itself, so it follows the
 * selected columns.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { formatNumber } from '@/ui/text/format.ts'

const readOrders = (tournamentId: string) =>
  unwrap(
    backendClient
      .from('online_seat_orders')
      .select('player_id, kind, seat_number, operation, amount, table:poker_tables(name)')
      .eq('tournament_id', tournamentId)
      .order('created_at'),
  )

export type SeatOrder = Awaited<ReturnType<typeof readOrders>>[number]

/**
 * useElimination states its expected change under this same key, so both have to build it here.
 */
export const seatOrdersKey = (tournamentId: string) => ['online tournament', tournamentId, 'seat orders']

/** What was asked for in a tournament that waits for the end of a hand. */
export const useSeatOrders = (tournamentId: string) =>
  useLiveQuery({
    queryKey: seatOrdersKey(tournamentId),
    queryFn: () => readOrders(tournamentId),
    follows: 'online:tables',
  })

/**
 * Only 'set' brings a space: "стек = 500" beside "стек +500".
 */
const SIGNS = { add: '+', remove: '−', set: '= ' }

/**
 * Whatever is neither 'out' nor 'move' is read as a stack change, and a missing operation as
 * 'set'.
 */
export function describeOrder({ kind, seat_number, operation, amount, table }: SeatOrder): string {
  if (kind === 'out') return 'выбывает'
  if (kind === 'move') return `${table?.name}, место ${(seat_number ?? 0) + 1}`
  return `стек ${SIGNS[operation ?? 'set']}${formatNumber(amount)}`
}
