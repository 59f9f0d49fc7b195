import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { SITE_CONTENT_KEY } from '../content.ts'
import { readPosts } from './posts.ts'

const readList = (id?: string): Promise<string | null> =>
  unwrap(backendClient.rpc('blog_posts', { p_id: id, p_drafts: true }))

/** The list as it is stored, drafts too, with the first words of each article; null before there is one. */
export const usePostList = () =>
  useLiveQuery({
    queryKey: [...SITE_CONTENT_KEY, 'articles'],
    queryFn: () => readList(),
    follows: 'page:blog:content',
  })

/** One article from its first word to its last; null once somebody has removed it. */
export const readWholePost = async (id: string) => readPosts({ posts: (await readList(id)) ?? '' })[0] ?? null

export const useWholePost = (id: string) =>
  useLiveQuery({
    queryKey: [...SITE_CONTENT_KEY, 'articles', id],
    queryFn: () => readWholePost(id),
    follows: 'page:blog:content',
  })
