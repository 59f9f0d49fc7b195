/*
 * Posts a tournament's registrations to Telegram at the press of a button, which shows that it is
 * loading until the answer comes.
 */
import { Button } from '@mantine/core'
import { Send } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { counted, OF_PARTICIPANTS } from '@/ui/text/format.ts'
import { postInTelegram } from '../../record/post-in-telegram.ts'

interface PostToTelegramProps {
  tournamentId: string
  label: string
  /** There is nobody to write about. */
  disabled: boolean
}

export function PostToTelegram({ tournamentId, label, disabled }: PostToTelegramProps) {
  const [publish, isPublishing] = useWrite(
    () => postInTelegram('post-tournament-registrations', tournamentId),
    {
      // The number told comes from the answer, not from the screen. If the answer lacks it, 0 is
      // shown; a null would not be replaced.
      done: ({ registered_count: count = 0 }) => [
        'Опубликовано в Telegram!',
        `Список из ${counted(count, OF_PARTICIPANTS)} отправлен в канал`,
      ],
      failed: 'Ошибка публикации',
    },
  )
  return (
    <Button
      variant="default"
      leftSection={<Send size={18} aria-hidden />}
      loading={isPublishing}
      disabled={disabled}
      onClick={publish}
    >
      {label}
    </Button>
  )
}
