import { Button } from '@mantine/core'
import { CalendarPlus, Trophy } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import type { ClubPanel } from './panel.ts'

interface NoTournamentsProps extends Pick<ClubPanel, 'openTab'> {
  title?: string
}

/** Where tournaments would stand, with the way to the tab that makes them. */
export const NoTournaments = ({ openTab, title = 'Нет доступных турниров' }: NoTournamentsProps) => (
  <EmptyState icon={Trophy} title={title}>
    <Button
      variant="default"
      leftSection={<CalendarPlus size={18} />}
      onClick={() => openTab.open('tournaments')}
    >
      К турнирам
    </Button>
  </EmptyState>
)
