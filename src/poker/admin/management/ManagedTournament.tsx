/*
 * Gathers the tournament, its entries, the tables and the waiting seat orders, and draws the
 * management screen only when all four are loaded and the tournament is in play.
 */
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { isInPlay } from '../../tournaments/online-entry.ts'
import { useOnlineEntries, useOnlineTournament } from '../../tournaments/queries.ts'
import { useTables } from '../queries.ts'
import { RunningTournament } from './RunningTournament.tsx'
import { useSeatOrders } from './seat-orders.ts'

/** One online tournament, as long as it is played. */
export function ManagedTournament({ id }: { id: string }) {
  const tournament = useOnlineTournament(id)
  const entries = useOnlineEntries(id)
  const tables = useTables()
  const orders = useSeatOrders(id)
  // One list serves twice: to find the query that failed, and to fetch everything again on
  // refresh.
  const queries = [tournament, entries, tables, orders]

  // Null is an answer, that there is no such tournament. This has to come before the next test,
  // which would take null for data still on its way.
  if (tournament.data === null) return <EmptyState title="Турнир не найден" />
  // Only missing data counts here, so a query that reports an error but still holds data leaves
  // the screen standing.
  if (!tournament.data || !entries.data || !tables.data || !orders.data)
    return (
      <Unread
        query={queries.find(({ isError }) => isError) ?? tournament}
        failed="Ошибка загрузки данных турнира"
        waiting={<WaitingRows />}
      />
    )
  if (!isInPlay(tournament.data.status))
    return (
      <EmptyState
        title={`«${tournament.data.name}» сейчас не играют`}
        text="Места и призы показывает раздел «Турниры», кнопка «Участники»."
      />
    )
  return (
    <RunningTournament
      tournament={tournament.data}
      entries={entries.data}
      tables={tables.data.filter(({ tournament_id }) => tournament_id === id)}
      orders={orders.data}
      onRefresh={() => Promise.all(queries.map(({ refetch }) => refetch()))}
    />
  )
}
