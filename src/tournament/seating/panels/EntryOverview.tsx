/*
 * Puts the heading with its entry buttons above the figures, and holds the two dialogs those
 * buttons open. One stored value says which dialog is open, and both dialogs share one way of
 * closing. Both buttons are disabled once the panel reports the tournament over.
 */
import { Button, Stack } from '@mantine/core'
import { ListPlus, UserPlus } from 'lucide-react'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useLasting } from '@/ui/dialogs/left.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { PlayerPicker } from '../register/PlayerPicker.tsx'
import { RegisterByList } from '../register/RegisterByList.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { EntryFigures } from './EntryFigures.tsx'

/** The field and its money, with what enters others. A club can also paste a list of names. */
export function EntryOverview({ panel }: { panel: EntryPanel }) {
  // One value with three states instead of two flags, so the picker and the list cannot be open
  // together.
  const [open, setOpen] = useLasting<'picker' | 'list' | null>('entering', null)
  const close = () => setOpen(null)
  const isClub = panel.settings.viewer === 'club'
  // The list button is drawn for a club alone, so the platform has no control here that sets the
  // value to 'list'.
  return (
    <Stack gap="md">
      <SectionHeading level={3} title={isClub ? 'Участники' : panel.tournament.name} caption={panel.full}>
        {isClub && (
          <Button
            variant="default"
            leftSection={<ListPlus size={18} aria-hidden />}
            disabled={panel.isOver}
            onClick={() => setOpen('list')}
          >
            Список
          </Button>
        )}
        <Button
          leftSection={<UserPlus size={18} aria-hidden />}
          disabled={panel.isOver}
          onClick={() => setOpen('picker')}
        >
          Добавить участников
        </Button>
      </SectionHeading>
      <EntryFigures panel={panel} />
      <PlayerPicker panel={panel} opened={open === 'picker'} onClose={close} />
      <EditorDialog opened={open === 'list'} onClose={close} title="Добавить игроков списком">
        <RegisterByList panel={panel} action="Добавить всех" onCancel={close} />
      </EditorDialog>
    </Stack>
  )
}
