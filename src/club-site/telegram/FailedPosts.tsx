/*
 * Lists the channel posts that failed, with a button to send each one again. It takes no space
 * when there are none.
 */
import { Button } from '@mantine/core'
import { useWrite } from '@/core/writing/use-write.ts'
import { postInTelegram } from '@/tournament/record/post-in-telegram.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDayTime } from '@/ui/text/format.ts'
import { type FailedPost, failedPostsKey, useFailedPosts } from './failed-posts.ts'

/**
 * The keys are the kinds a post can have, and the kind also goes into the name of the function
 * that sends it: 'results' calls post-tournament-results.
 */
const KINDS = { registrations: 'Список участников', results: 'Результаты' }

/** Posts that wait to be sent again. */
export function FailedPosts({ clubId }: { clubId: string }) {
  // The empty default keeps the card hidden while the list loads, too.
  const { data: posts = [] } = useFailedPosts(clubId)
  if (!posts.length) return null
  return (
    <Card title="Не опубликовано в канале">
      <RowList rows={posts}>
        {(post) => <Post key={post.tournament.id + post.kind} post={post} clubId={clubId} />}
      </RowList>
    </Card>
  )
}

/**
 * A component of its own, so that each row has its own sending state. Rows are keyed by tournament
 * and kind together, as one tournament may have failed with both.
 */
function Post({ post, clubId }: { post: FailedPost; clubId: string }) {
  const { kind, reason, failed_at, tournament } = post
  // The list is reloaded after sending, so that it shows what the backend still counts as failed.
  const [send, isSending] = useWrite(() => postInTelegram(`post-tournament-${kind}`, tournament.id), {
    done: 'Опубликовано в канале',
    failed: 'Снова не вышло',
    reloads: [failedPostsKey(clubId)],
  })
  return (
    <Row
      title={`${KINDS[kind]}: ${tournament.name}`}
      caption={`${formatDayTime(failed_at)} · ${reason}`}
      actions={
        <Button variant="default" loading={isSending} onClick={send}>
          Отправить ещё раз
        </Button>
      }
      hasLongActions
    />
  )
}
