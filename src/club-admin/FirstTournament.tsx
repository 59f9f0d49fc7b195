import { Button } from '@mantine/core'
import { CalendarPlus } from 'lucide-react'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { ClubPanel } from './panel.ts'

/** Stands above the figures of a new club, which are all 0. */
export const FirstTournament = ({ openTab }: Pick<ClubPanel, 'openTab'>) => (
  <Card
    tone="accent"
    title="Создайте первый турнир"
    caption="Из него сложатся все цифры клуба"
    actions={
      <Button leftSection={<CalendarPlus size={18} />} onClick={() => openTab.open('tournaments')}>
        К турнирам
      </Button>
    }
  />
)
