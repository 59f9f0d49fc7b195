import { Button, Progress } from '@mantine/core'
import { Undo2 } from 'lucide-react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import type { ImportRow } from './import-rows.ts'
import type { FileImport } from './use-file-import.ts'

/** The way back from the last import: whom it has brought in goes, and the others have what they had. */
export function TakeBack<Row extends ImportRow>({ from }: { from: FileImport<Row> }) {
  const { stored, takeBack, isTakingBack, share } = from
  if (!stored.length) return null
  const isNew = (fate: (typeof stored)[number]) => fate.before === null
  const ask = async () => {
    const isWanted = await confirm({
      title: 'Отменить последний импорт?',
      text: `Добавленные игроки будут удалены: ${stored.filter(isNew).length}. Прежние данные вернутся: ${stored.filter((fate) => !isNew(fate)).length}.`,
      action: 'Отменить импорт',
      danger: true,
    })
    if (isWanted) takeBack()
  }
  return isTakingBack ? (
    <Progress flex={1} value={share * 100} aria-label="Отменено" />
  ) : (
    <Button variant="default" leftSection={<Undo2 size={18} />} onClick={ask}>
      Отменить импорт ({stored.length})
    </Button>
  )
}
