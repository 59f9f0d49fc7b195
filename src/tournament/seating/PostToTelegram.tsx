/*
 * Draws a button that asks an edge function to publish a tournament's registrations, then reports
 * how many were on the list or why it failed. The button shows that it is loading while the
 * request runs.
 */
import { Button } from '@mantine/core'
import { Send } from 'lucide-react'
import { invokeEdgeFunctionWithRetry } from '@/core/functions.ts'
import { useAction } from '@/core/use-action.ts'
import { Refused } from '@/core/write.ts'

interface Posted {
  registered_count?: number
  error?: string
}

interface PostToTelegramProps {
  tournamentId: string
  label: string
  /** There is nobody to write about. */
  disabled: boolean
}

/** Publishes the list of those registered in the club's channel. */
export function PostToTelegram({ tournamentId, label, disabled }: PostToTelegramProps) {
  const [post, isPosting] = useAction(
    async () => {
      const { data, error } = await invokeEdgeFunctionWithRetry<Posted>('post-tournament-registrations', {
        tournament_id: tournamentId,
      })
      // A message in the response body says more than the general error, so it is thrown in its
      // place, as a Refused. Without such a message the original error goes on unchanged.
      if (error) throw data?.error ? new Refused(data.error) : error
      return data?.registered_count ?? 0
    },
    {
      done: (count) => ['Опубликовано в Telegram!', `Список из ${count} участников отправлен в канал`],
      failed: 'Ошибка публикации',
    },
  )
  return (
    <Button
      variant="default"
      leftSection={<Send size={18} aria-hidden />}
      loading={isPosting}
      disabled={disabled}
      onClick={post}
    >
      {label}
    </Button>
  )
}
