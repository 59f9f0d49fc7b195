import { Stack } from '@mantine/core'
import { UserX } from 'lucide-react'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { EntryList } from '../entries/EntryList.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'

interface EliminatedPlayersProps {
  panel: EntryPanel
  title?: string
}

/** Who is out, the last one first: he is the likeliest to be brought back. */
export const EliminatedPlayers = ({ panel, title = 'Выбывшие игроки' }: EliminatedPlayersProps) => (
  <Stack gap="md">
    <SectionHeading level={3} title={title} />
    <EntryList
      panel={panel}
      entries={panel.lists.eliminated}
      rowActions={panel.rowActions.eliminated}
      empty={
        <EmptyState
          icon={UserX}
          title={panel.settings.viewer === 'club' ? 'Нет выбывших игроков' : 'Никто еще не выбыл'}
        />
      }
    />
  </Stack>
)
