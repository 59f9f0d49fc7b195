import { useChoiceInAddress, useFilterInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import type { ScheduleFilter } from '@/tournament/schedule/filters.ts'
import { ORDERS } from './order.ts'

/** What the page is narrowed to, the same in all of its views. */
export function useScheduleChoice() {
  const [mine, chooseMine] = useFilterInAddress('mine')
  const [format, chooseFormat] = useFilterInAddress('format')
  const [clubId, chooseClub] = useFilterInAddress('club')
  const [order, chooseOrder] = useChoiceInAddress('sort', ORDERS)
  const { sought, typed, type } = useSearchInAddress()
  const filter: ScheduleFilter = { isMine: mine !== null, format, clubId, sought: typed }
  return {
    filter,
    order,
    chooseOrder,
    /** What is asked of the backend once the typing pauses. */
    sought,
    change(changes: Partial<ScheduleFilter>) {
      if (changes.isMine !== undefined) chooseMine(changes.isMine ? 1 : null)
      if (changes.format !== undefined) chooseFormat(changes.format)
      if (changes.clubId !== undefined) chooseClub(changes.clubId)
      if (changes.sought !== undefined) type(changes.sought)
    },
  }
}

export type ScheduleChoice = ReturnType<typeof useScheduleChoice>
