/*
 * Draws one post as a wide card with a picture, a badge, tags, opening text, author and figures.
 * The title and the button both end in `onOpen`, while `to` gives the card a real address built
 * from the post's id. Sharing is left to `SharePost`, which builds its link from the same address.
 */
import { Badge, Button, Group, Text } from '@mantine/core'
import { type BlogPost, beginningOf } from '@/cms/blog/posts.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './FeaturedPost.module.css'
import { PostAuthor, PostFacts } from './PostFacts.tsx'
import { PostPicture } from './PostPicture.tsx'
import { PostTags } from './PostTags.tsx'
import { postAddress } from './page-head.ts'
import { SharePost } from './SharePost.tsx'

/**
 * The limit handed to `beginningOf`. The text is then clamped to six lines as well, so a narrow
 * card can show less than this.
 */
const PREVIEW_LENGTH = 400

/** The article that the blog recommends, with its first lines. */
export const FeaturedPost = ({ post, onOpen }: { post: BlogPost; onOpen: () => void }) => (
  <Card
    level={2}
    title={post.title}
    caption={post.excerpt}
    to={postAddress(post)}
    onOpen={onOpen}
    cover={
      <div className={classes.cover}>
        <PostPicture post={post} />
        <Badge variant="filled" size="lg" color="dark">
          Рекомендуем
        </Badge>
      </div>
    }
    footer={
      <>
        <Button onClick={onOpen}>Читать полностью</Button>
        <SharePost post={post} />
      </>
    }
  >
    <PostTags tags={post.tags} />
    <Text lineClamp={6}>{beginningOf(post.content, PREVIEW_LENGTH)}</Text>
    <Group justify="space-between" gap="md">
      <PostAuthor post={post} />
      <PostFacts post={post} hasLikes />
    </Group>
  </Card>
)
