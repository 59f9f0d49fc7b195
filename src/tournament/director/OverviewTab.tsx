/*
 * Chooses between three screens: a prompt to pick a tournament, a waiting note while there is no
 * clock, and the running overview.
 */
import { Button } from '@mantine/core'
import { Timer } from 'lucide-react'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import type { DirectorPanel } from './tabs.ts'
import { VovivuduOverview } from './VovivuduOverview.tsx'

export default function OverviewTab({ selectedTournament, clock, openTab }: DirectorPanel) {
  if (!selectedTournament)
    return (
      <EmptyState icon={Timer} title="Турнир не выбран" text="Выберите турнир на вкладке «Турниры»">
        <Button onClick={() => openTab.open('tournaments')}>Перейти к турнирам</Button>
      </EmptyState>
    )
  // Keyed by tournament, so switching to another one starts the overview with fresh state.
  return clock ? (
    <VovivuduOverview key={selectedTournament.id} clock={clock} tournament={selectedTournament} />
  ) : (
    <WaitingState text="Сверяем часы…" />
  )
}
