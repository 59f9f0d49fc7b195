import { AnimatedNumber } from '@/ui/figures/AnimatedNumber.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { isLive } from '../record/statuses.ts'
import { countEntrants } from './filters/filters.ts'
import type { ListedTournament } from './queries.ts'

const COUNTING_MS = 1000
const WORDS = ['Live', 'Игроков'] as const

interface ScheduleFiguresProps {
  all: readonly ListedTournament[]
  /** Those among which the running ones are counted. */
  live: readonly ListedTournament[]
  /** Those whose players are counted. */
  played: readonly ListedTournament[]
  mine: number | undefined
  /** What the page calls the running ones and the players. */
  words?: readonly [live: string, played: string]
}

/** A schedule at a glance. */
export const ScheduleFigures = ({ all, live, played, mine, words = WORDS }: ScheduleFiguresProps) => (
  <Figures
    isAboveList
    items={[
      ['Всего', counting(all.length)],
      [words[0], counting(live.filter(({ status }) => isLive(status)).length)],
      [words[1], counting(countEntrants(played))],
      ['Мои', mine === undefined ? '—' : counting(mine)],
    ]}
  />
)

const counting = (value: number) => <AnimatedNumber from={0} value={value} duration={COUNTING_MS} />
