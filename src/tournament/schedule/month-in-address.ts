import dayjs, { type Dayjs } from 'dayjs'
import { useEffect, useRef } from 'react'
import { useFilterInAddress } from '@/core/site/filter-in-address.ts'
import { fromDateKey, toDateKey } from '@/ui/calendar/month.ts'

/** The month that a calendar shows and the day that was pressed in it. */
export function useMonthInAddress() {
  const [monthKey, chooseMonth] = useFilterInAddress('month')
  const [dayKey, chooseDay] = useFilterInAddress('day')
  const day = fromDateKey(dayKey)
  const month = (fromDateKey(monthKey) ?? day ?? dayjs()).startOf('month')
  const turn = (next: Dayjs) => chooseMonth(next.format('YYYY-MM'))
  const ofDay = useRef<HTMLDivElement>(null)
  const isPressed = useRef(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each day that was pressed counts once
  useEffect(() => {
    const top = isPressed.current ? ofDay.current?.getBoundingClientRect().top : undefined
    if (top && top > innerHeight / 2) ofDay.current?.scrollIntoView({ behavior: 'smooth', block: 'center' })
    isPressed.current = false
  }, [dayKey])

  return {
    month,
    day,
    /** The heading of what that day holds: on a phone it stands below the month, and a press brings it into sight. */
    ofDay,
    turn,
    choose(next: Dayjs | undefined) {
      isPressed.current = Boolean(next)
      turn(month)
      chooseDay(next ? toDateKey(next) : null)
    },
  }
}
