import { useEffect, useRef } from 'react'
import { toast } from '@/ui/feedback/toast.ts'
import type { Entry } from '../queries.ts'
import { getPlace } from './places.ts'

interface Placed {
  id: string
  status: string
  final_position: number | null
}

const placeOf = (entry: Placed) => (entry.status === 'eliminated' && getPlace(entry)) || 0

/** Who has gone out in one of so many paid places, with his place. */
export const findPaid = (entries: readonly Placed[], paid: number) =>
  new Map(
    entries.filter((entry) => placeOf(entry) && placeOf(entry) <= paid).map((one) => [one.id, placeOf(one)]),
  )

/** Who was among them and isn't any more, since somebody has come in before him. */
export const findLostPrizes = <T extends Placed>(
  before: ReadonlyMap<string, number>,
  entries: readonly T[],
  paid: number,
): T[] =>
  entries.filter((entry) => placeOf(entry) > Math.max(paid, before.get(entry.id) ?? Number.POSITIVE_INFINITY))

/** Tells the director of it: whoever went out with a prize may have been told so already. */
export function useLostPrizes({ entries, paidPlaces }: { entries: readonly Entry[]; paidPlaces: number }) {
  const before = useRef(findPaid(entries, paidPlaces))
  useEffect(() => {
    // In red it stays beside the words about the entry that has caused it, also on a phone.
    for (const entry of findLostPrizes(before.current, entries, paidPlaces))
      toast.error(
        `Больше не в призах: ${entry.player?.name ?? 'Игрок'}`,
        `Теперь ${placeOf(entry)} место, а призовых ${paidPlaces}`,
      )
    before.current = findPaid(entries, paidPlaces)
  }, [entries, paidPlaces])
}
