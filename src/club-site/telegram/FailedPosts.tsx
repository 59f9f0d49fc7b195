import { Button } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { postInTelegram } from '@/tournament/record/post-in-telegram.ts'
import { Card } from '@/ui/Card.tsx'
import { formatDayTime } from '@/ui/format.ts'
import { Row } from '@/ui/Row.tsx'
import { RowList } from '@/ui/RowList.tsx'

const postsKey = (clubId: string) => ['club', clubId, 'failed posts']

const readPosts = (clubId: string) =>
  unwrap(
    backendClient
      .from('club_failed_posts')
      .select('kind, reason, failed_at, tournament:tournaments(id, name)')
      .eq('clan_id', clubId)
      .order('failed_at', { ascending: false }),
  )

type Post = Awaited<ReturnType<typeof readPosts>>[number]

const KINDS = { registrations: 'Список участников', results: 'Результаты' }

/** What the channel has not taken, and why: nobody was there to hear it. */
export function FailedPosts({ clubId }: { clubId: string }) {
  const { data: posts = [] } = useLiveQuery({
    queryKey: postsKey(clubId),
    queryFn: () => readPosts(clubId),
    follows: `club:${clubId}:posts`,
  })
  if (!posts.length) return null
  return (
    <Card title="Не опубликовано в канале">
      <RowList rows={posts}>
        {(post) => (
          <FailedPost key={post.tournament.id + post.kind} post={post} reloads={[postsKey(clubId)]} />
        )}
      </RowList>
    </Card>
  )
}

function FailedPost({ post, reloads }: { post: Post; reloads: string[][] }) {
  const { kind, reason, failed_at, tournament } = post
  const [send, isSending] = useWrite(() => postInTelegram(`post-tournament-${kind}`, tournament.id), {
    done: 'Опубликовано в канале',
    failed: 'Снова не вышло',
    reloads,
  })
  return (
    <Row
      title={`${KINDS[kind]}: ${tournament.name}`}
      caption={`${formatDayTime(failed_at)}. ${reason}`}
      actions={
        <Button variant="default" loading={isSending} onClick={send}>
          Отправить ещё раз
        </Button>
      }
      hasLongActions
    />
  )
}
