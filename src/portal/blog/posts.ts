import type { BlogPost } from '@/cms/blog/posts.ts'
import { isFound } from '@/ui/lists/search.ts'

export const ALL = 'Все'

/** What the blog is sorted by, whatever other tags its articles have. */
export const CATEGORIES = [ALL, 'Стратегия', 'Психология', 'Рейтинг', 'Турниры', 'Покер'].map((value) => ({
  value,
}))

export const inCategory = (posts: readonly BlogPost[], category: string) =>
  category === ALL ? posts : posts.filter(({ tags }) => tags.includes(category))

/** The article that stands above all others. */
export const featuredPost = (posts: readonly BlogPost[]) => posts.find((post) => post.is_featured) ?? posts[0]

/** What the list below it holds: a recommended article stands above already. */
export function listPosts(posts: readonly BlogPost[], category: string, sought: string) {
  const featured = featuredPost(posts)
  return inCategory(posts, category).filter(
    (post) => !(post.is_featured && post === featured) && isFound(sought, post.title, post.excerpt),
  )
}

const POPULAR = 3

/** As long as nobody has read any, those that the editors put first. */
export const popularPosts = (posts: readonly BlogPost[]) =>
  posts.toSorted((one, other) => other.views - one.views).slice(0, POPULAR)
