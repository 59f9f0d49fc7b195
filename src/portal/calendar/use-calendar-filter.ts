/*
 * Builds the calendar's filter from five separate entries in the address and returns it with one
 * function that writes changes back to them. The hook keeps no copy of its own, so the filter
 * object and its set of clubs are new on each render.
 */
import { useFilterInAddress } from '@/core/site/filter-in-address.ts'
import type { CalendarFilter, StatusChoice } from './events.ts'

const STATUSES: readonly StatusChoice[] = ['registration', 'active', 'completed']

/**
 * "abc" and "-5" give null, which leaves that end open, while "0" is a non-empty text and gives 0.
 */
const toAmount = (text: string | null) => (text && Number(text) >= 0 ? Number(text) : null)

/** What the calendar is narrowed to, as it stands in the address. */
export function useCalendarFilter() {
  const [clubs, chooseClubs] = useFilterInAddress('clubs')
  const [format, chooseFormat] = useFilterInAddress('format')
  const [status, chooseStatus] = useFilterInAddress('status')
  const [from, chooseFrom] = useFilterInAddress('from')
  const [to, chooseTo] = useFilterInAddress('to')
  const filter: CalendarFilter = {
    clubs: new Set(clubs?.split(',')),
    format,
    status: STATUSES.find((one) => one === status) ?? null,
    lowestFee: toAmount(from),
    highestFee: toAmount(to),
  }
  return {
    filter,
    // Null is passed on as a value; only a key that is absent or undefined leaves its entry alone.
    change(changes: Partial<CalendarFilter>) {
      if (changes.clubs) chooseClubs([...changes.clubs].join())
      if (changes.format !== undefined) chooseFormat(changes.format)
      if (changes.status !== undefined) chooseStatus(changes.status)
      if (changes.lowestFee !== undefined) chooseFrom(changes.lowestFee)
      if (changes.highestFee !== undefined) chooseTo(changes.highestFee)
    },
  }
}
