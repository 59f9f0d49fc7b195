/*
 * Shows the blind levels of a finished tournament without any handler for changing them, or an
 * empty state where there were none. The button in the heading opens a dialog that receives the
 * same levels, so that they can be kept as a template. One dialog state serves the button, the
 * dialog's frame and the form inside it, and the last two share its close function.
 */
import { Button, Stack } from '@mantine/core'
import { Layers, Save } from 'lucide-react'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SaveTemplateDialog } from '../templates/SaveTemplateDialog.tsx'
import { LevelTable } from './LevelTable.tsx'
import type { StructureLevel } from './levels.ts'

interface PlayedStructureProps {
  levels: StructureLevel[]
  /** The club that can keep it as a template. */
  clubId: string | null
}

/** The levels of a tournament that is over: they stay as they were played, and can serve the next one. */
export function PlayedStructure({ levels, clubId }: PlayedStructureProps) {
  // Stands ahead of the early return because React needs the same hooks on each render, also when
  // an empty list is filled later.
  const template = useDialog('template')
  if (!levels.length)
    return <EmptyState icon={Layers} title="Турнир завершён" text="Структуры блайндов у него не было" />
  return (
    <Stack component="section" gap="lg">
      <SectionHeading title="Структура блайндов" caption="Турнир завершён">
        <Button variant="default" leftSection={<Save size={18} />} onClick={() => template.open()}>
          Сохранить как шаблон
        </Button>
      </SectionHeading>
      <LevelTable levels={levels} />
      <EditorDialog
        opened={template.isOpen}
        onClose={template.close}
        size="md"
        title="Сохранить как шаблон"
        text="Сохраните текущую структуру блайндов как шаблон для повторного использования"
      >
        <SaveTemplateDialog levels={levels} clubId={clubId} onClose={template.close} />
      </EditorDialog>
    </Stack>
  )
}
