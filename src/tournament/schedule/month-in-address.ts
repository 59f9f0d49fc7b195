import dayjs, { type Dayjs } from 'dayjs'
import { useFilterInAddress } from '@/core/site/filter-in-address.ts'
import { fromDateKey, toDateKey } from '@/ui/month.ts'

/** The month that a calendar shows and the day that was pressed in it. */
export function useMonthInAddress() {
  const [monthKey, chooseMonth] = useFilterInAddress('month')
  const [dayKey, chooseDay] = useFilterInAddress('day')
  const day = fromDateKey(dayKey)
  const month = (fromDateKey(monthKey) ?? day ?? dayjs()).startOf('month')
  const turn = (next: Dayjs) => chooseMonth(next.format('YYYY-MM'))
  return {
    month,
    day,
    turn,
    choose(next: Dayjs | undefined) {
      turn(month)
      chooseDay(next ? toDateKey(next) : null)
    },
  }
}
