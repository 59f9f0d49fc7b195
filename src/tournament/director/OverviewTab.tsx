import { Button } from '@mantine/core'
import { Timer } from 'lucide-react'
import { EmptyState, WaitingState } from '@/ui/States.tsx'
import type { RunningClock } from '../clock/tournament-clock.ts'
import type { Tournament } from './queries.ts'
import { VovivuduOverview } from './VovivuduOverview.tsx'

interface OverviewTabProps {
  tournament: Tournament | undefined
  /** Null until it is open. */
  clock: RunningClock | null
  onChooseTournament: () => void
}

export function OverviewTab({ tournament, clock, onChooseTournament }: OverviewTabProps) {
  if (!tournament)
    return (
      <EmptyState icon={Timer} title="Турнир не выбран" text="Выберите турнир на вкладке «Турниры»">
        <Button onClick={onChooseTournament}>Перейти к турнирам</Button>
      </EmptyState>
    )
  return clock ? (
    <VovivuduOverview key={tournament.id} clock={clock} tournament={tournament} />
  ) : (
    <WaitingState text="Сверяем часы…" />
  )
}
