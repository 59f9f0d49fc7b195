import { newestFirst, readPosts, withParagraphs } from '@/cms/blog/posts.ts'
import { readContent, visibleTexts } from '@/cms/content.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/** All articles with their first words, or one as a whole. */
async function readBlog(id?: string) {
  const posts: string | null = await unwrap(backendClient.rpc('blog_posts', { p_id: id }))
  // Earlier versions stored no list: each article lies among the page's texts.
  return readPosts(posts === null ? visibleTexts(await readContent(['blog'])) : { posts })
}

export const useBlogPosts = () =>
  useLiveQuery({
    queryKey: ['blog-posts'],
    queryFn: async () => newestFirst(await readBlog()),
    follows: 'page:blog:content',
  })

export const usePostContent = (id: string) =>
  useLiveQuery({
    queryKey: ['blog-posts', id],
    queryFn: async () => withParagraphs((await readBlog(id)).find((post) => post.id === id)?.content ?? ''),
    follows: 'page:blog:content',
  })
