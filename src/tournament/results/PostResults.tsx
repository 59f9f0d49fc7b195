import { Button } from '@mantine/core'
import { Send } from 'lucide-react'
import { useWrite } from '@/core/writing/use-write.ts'
import { postInTelegram } from '../record/post-in-telegram.ts'

interface PostResultsProps {
  tournamentId: string
  /** What is said once they are in the channel. */
  done: string
}

/** Posts a tournament's results in its club's channel. */
export function PostResults({ tournamentId, done }: PostResultsProps) {
  const [post, isPosting] = useWrite(() => postInTelegram('post-tournament-results', tournamentId), {
    done,
    failed: 'Не удалось опубликовать результаты',
  })
  return (
    <Button
      variant="default"
      leftSection={<Send size={18} aria-hidden />}
      disabled={isPosting}
      onClick={post}
    >
      {isPosting ? 'Публикация...' : 'В Telegram'}
    </Button>
  )
}
