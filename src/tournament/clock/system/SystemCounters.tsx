/*
 * Reads one row of totals through a backend function and shows four of them as figures.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'

/** How busy the whole system is, as it was when the screen opened. */
export function SystemCounters() {
  const { data } = useQuery({
    queryKey: ['system-counters'],
    queryFn: () => unwrap(backendClient.rpc('get_system_counters').single()),
    refetchOnWindowFocus: false,
  })
  // Nothing is drawn while the row is loading or if it could not be read, so the figures take no
  // space until they exist.
  if (!data) return null
  return (
    <Figures
      items={[
        ['Активные', formatNumber(data.active_tournaments)],
        ['Игроков', formatNumber(data.players)],
        ['За неделю', formatNumber(data.weekly_games)],
        ['Ср. рейтинг', formatNumber(data.average_rating)],
      ]}
    />
  )
}
