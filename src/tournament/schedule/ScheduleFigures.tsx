import { Figures } from '@/ui/figures/Figures.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { isLive } from '../record/statuses.ts'
import { countEntrants } from './filters/filters.ts'
import type { ListedTournament } from './queries.ts'

interface ScheduleFiguresProps {
  all: readonly ListedTournament[]
  /** Those that the filters have left. */
  shown: readonly ListedTournament[]
  mine: number | undefined
}

/** A schedule at a glance. */
export function ScheduleFigures({ all, shown, mine }: ScheduleFiguresProps) {
  return (
    <Figures
      isAboveList
      items={[
        ['Всего', formatNumber(all.length)],
        ['Live', formatNumber(shown.filter(({ status }) => isLive(status)).length)],
        ['Игроков', formatNumber(countEntrants(shown))],
        ['Мои', mine === undefined ? '—' : formatNumber(mine)],
      ]}
    />
  )
}
