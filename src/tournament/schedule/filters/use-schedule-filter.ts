import { useFilterInAddress } from '@/core/site/filter-in-address.ts'
import type { ScheduleFilter } from './filters.ts'

/** Whose tournaments and which formats a schedule shows, as it stands in the address. */
export function useScheduleFilter() {
  const [mine, chooseMine] = useFilterInAddress('mine')
  const [format, chooseFormat] = useFilterInAddress('format')
  const filter: ScheduleFilter = { isMine: mine !== null, format }
  return {
    filter,
    change({ isMine, format }: Partial<ScheduleFilter>) {
      if (isMine !== undefined) chooseMine(isMine ? 1 : null)
      if (format !== undefined) chooseFormat(format)
    },
  }
}
