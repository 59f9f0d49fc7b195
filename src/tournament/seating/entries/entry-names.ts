import { groupBy } from '@/core/group-by.ts'
import { plainText } from '@/ui/lists/search.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { Registration } from '../queries.ts'
import { describeSeat } from '../seats/seats.ts'

type Named = Pick<Registration, 'id' | 'seat_number' | 'chips'> & { player: { name: string } | null }

/** What entries are called where one of them is chosen: of two with one name the seat tells which. */
export function nameEntries(entries: readonly Named[], playersPerTable?: number | null) {
  const names = new Map(entries.map((entry) => [entry.id, entry.player?.name ?? 'Без имени']))
  for (const namesakes of groupBy(entries, ({ id }) => plainText(names.get(id) ?? '')).values()) {
    if (namesakes.length < 2) continue
    for (const { id, seat_number, chips } of namesakes) {
      const place = seat_number
        ? describeSeat(seat_number, playersPerTable ?? undefined)
        : `${formatNumber(chips)} фишек`
      names.set(id, `${names.get(id)} (${place})`)
    }
  }
  return (entry: { id: string }) => names.get(entry.id) ?? 'Без имени'
}
