import { useChoiceInAddress, useFilterInAddress, useSearchInAddress } from '@/core/site/filter-in-address.ts'
import type { ScheduleFilter } from '@/tournament/schedule/filters/filters.ts'
import { useScheduleFilter } from '@/tournament/schedule/filters/use-schedule-filter.ts'
import { ORDERS } from './order.ts'

/** What the page is narrowed to, the same in all of its views. */
export function useScheduleChoice() {
  const { filter, change } = useScheduleFilter()
  const [clubId, chooseClub] = useFilterInAddress('club')
  const [order, chooseOrder] = useChoiceInAddress('sort', ORDERS)
  const { sought, typed, type } = useSearchInAddress()
  return {
    filter: { ...filter, clubId, sought: typed },
    order,
    chooseOrder,
    /** What is asked of the backend once the typing pauses. */
    sought,
    change(changes: Partial<ScheduleFilter>) {
      change(changes)
      if (changes.clubId !== undefined) chooseClub(changes.clubId)
      if (changes.sought !== undefined) type(changes.sought)
    },
  }
}

export type ScheduleChoice = ReturnType<typeof useScheduleChoice>
