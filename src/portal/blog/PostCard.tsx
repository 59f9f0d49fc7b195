/*
 * Draws a post as a compact card for a list, with few tags, the author's bare name and no date.
 * Opening goes through `onOpen`, and the same post's address is given as `to`.
 */
import { Button } from '@mantine/core'
import type { BlogPost } from '@/cms/blog/posts.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PostFacts } from './PostFacts.tsx'
import { PostPicture } from './PostPicture.tsx'
import { PostTags } from './PostTags.tsx'
import { postAddress } from './page-head.ts'

/**
 * Of five tags the first two are drawn; a shorter list is drawn whole.
 */
const SHOWN_TAGS = 2

export const PostCard = ({ post, onOpen }: { post: BlogPost; onOpen: () => void }) => (
  <Card
    title={post.title}
    caption={post.excerpt}
    to={postAddress(post)}
    onOpen={onOpen}
    cover={<PostPicture post={post} />}
    footer={
      <Button variant="default" onClick={onOpen}>
        Читать
      </Button>
    }
  >
    <PostTags tags={post.tags.slice(0, SHOWN_TAGS)} />
    <span>{post.author}</span>
    <PostFacts post={post} hidesDate />
  </Card>
)
