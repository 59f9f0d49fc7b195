/*
 * Shows a whole article in a modal, or a notice when there is no post to show. Title, excerpt,
 * tags and figures come from the `post` prop and appear at once, while the body is read separately
 * by id through `usePostContent`. Until that answer is there, `Unread` stands in the body's place
 * and the rest can already be read.
 */
import { Group, Stack, Text } from '@mantine/core'
import { FileX } from 'lucide-react'
import type { BlogPost } from '@/cms/blog/posts.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Unread } from '@/ui/feedback/Unread.tsx'
import { SafeHtml } from '@/ui/text/SafeHtml.tsx'
import { TypedText } from '@/ui/text/TypedText.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { PostAuthor, PostFacts } from './PostFacts.tsx'
import { PostPicture } from './PostPicture.tsx'
import { PostTags } from './PostTags.tsx'
import { usePostContent } from './queries.ts'
import { SharePost } from './SharePost.tsx'

interface PostDialogProps {
  /** None when the link names an article that is gone. */
  post: BlogPost | undefined
  /**
   * Independent of `post`: an open dialog without a post shows the notice and doesn't close
   * itself.
   */
  opened: boolean
  onClose: () => void
}

/** One article from its first word to its last. */
export default function PostDialog({ post, opened, onClose }: PostDialogProps) {
  // On a phone the modal fills the screen, and `size` matters on the wider ones.
  const isPhone = useScreen('phone')
  return (
    <Modal
      opened={opened}
      onClose={onClose}
      title={post && <span translate="yes">{post.title}</span>}
      size="46rem"
      fullScreen={isPhone}
    >
      {post ? (
        <Stack component="article" gap="lg">
          <PostTags tags={post.tags} />
          {post.excerpt && (
            <Text translate="yes" size="lg" c="dimmed">
              <TypedText>{post.excerpt}</TypedText>
            </Text>
          )}
          <Group justify="space-between" gap="md">
            <PostAuthor post={post} />
            <PostFacts post={post} hasLikes />
          </Group>
          {post.image && <PostPicture post={post} />}
          <Content id={post.id} />
          <Group>
            <SharePost post={post} />
          </Group>
        </Stack>
      ) : (
        <EmptyState icon={FileX} title="Статья не найдена" text="Её убрали или ещё не опубликовали." />
      )}
    </Modal>
  )
}

/**
 * A component of its own, so that the hook runs only when there is a post with an id; hooks can't
 * be called inside the condition above.
 */
function Content({ id }: { id: string }) {
  const query = usePostContent(id)
  // Compared with undefined and not tested for truth, because an empty string is an answer, too:
  // an article without text must not look as if it were still being read.
  return query.data === undefined ? <Unread query={query} /> : <SafeHtml html={query.data} />
}
