import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json } from '@/core/backend/database.types.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type BlogPost, readPosts } from './posts.ts'

interface PostChange {
  id: string
  /** Without them the article is deleted. */
  changes?: Partial<BlogPost>
  isNew?: boolean
  /** The text that was stored when the editor began. */
  seen?: string
}

/** Changes one article of the blog, whose texts are given; the others stay as somebody may just have written them. */
export const changePost = (
  texts: Readonly<Record<string, string>>,
  { id, changes, isNew, seen }: PostChange,
) =>
  unwrap(
    backendClient.rpc('change_blog_post', {
      p_id: id,
      p_changes: changes as Json | undefined,
      p_is_new: isNew,
      p_seen: seen,
      // Articles that an earlier version stored become a list with this change.
      p_older: texts.posts ? undefined : (readPosts(texts) as unknown as Json),
    }),
  )
