import { readPosts } from '../blog/posts.ts'
import type { CmsContentItem } from '../content.ts'

/** All articles of the blog lie in one text. */
export const isBlog = ({ page_slug, content_key }: CmsContentItem) =>
  page_slug === 'blog' && content_key === 'posts'

/** What pages and editors couldn't read: of the blog, nobody would see a single article. */
export function isBrokenJson({ content_type, content_value }: Partial<CmsContentItem>): boolean {
  if (content_type !== 'json') return false
  try {
    JSON.parse(content_value || '{}')
    return false
  } catch {
    return true
  }
}

/** What goes with a text, for whoever is about to hide or delete it. */
export function describeItem(item: CmsContentItem): string {
  const articles = isBlog(item) ? readPosts({ posts: item.content_value ?? '' }).length : 0
  return articles ? `Все статьи: ${articles}` : item.content_key
}
