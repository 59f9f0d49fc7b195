/*
 * Offers to undo the last import and asks for consent first. `useLastImport` supplies the import,
 * the action and its progress; `onDone` is called only after consent and a result from `takeBack`.
 */
import { Button, Progress } from '@mantine/core'
import { Undo2 } from 'lucide-react'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { useLastImport } from './last-import.ts'

interface TakeBackProps {
  clubId: string | undefined
  onDone: () => void
}

/** The way back from the last import: whom it has brought in goes, and the others have what they had. */
export function TakeBack({ clubId, onDone }: TakeBackProps) {
  const { last, takeBack, isTakingBack, share } = useLastImport(clubId)
  // Stands before the check of `last`, which is undefined during a reread and would otherwise hide
  // the progress.
  if (isTakingBack) return <Progress flex={1} value={share * 100} aria-label="Отменено" />
  if (!last) return null
  const ask = async () => {
    const isWanted = await confirm({
      title: 'Отменить последний импорт?',
      text: `Он был ${formatDateTime(last.at)}. Добавленные игроки будут удалены: ${last.added}. Прежние данные вернутся: ${last.changed}. Кто с тех пор играл в клубе, останется.`,
      action: 'Отменить импорт',
      refusal: 'Оставить',
      danger: true,
    })
    // The result is a count and may be 0, so it is compared with undefined instead of being tested
    // for truth.
    if (isWanted && (await takeBack(last)) !== undefined) onDone()
  }
  return (
    <Button variant="default" leftSection={<Undo2 size={18} />} onClick={ask}>
      Отменить импорт ({last.added + last.changed})
    </Button>
  )
}
