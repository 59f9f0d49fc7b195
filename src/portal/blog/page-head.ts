import { type BlogPost, beginningOf } from '@/cms/blog/posts.ts'
import { portalName } from '@/core/site/platform-name.ts'
import { safeLink } from '@/ui/text/safe-link.ts'

const DESCRIPTION_LENGTH = 160

export const BLOG = '/blog'
/** What the address calls the open article. */
export const POST_PARAMETER = 'post'

export const postAddress = ({ id }: Pick<BlogPost, 'id'>) =>
  `${BLOG}?${POST_PARAMETER}=${encodeURIComponent(id)}`

/** How an article introduces itself, in the browser and wherever its link is shared. */
export const describePost = (post: BlogPost, origin: string) => ({
  title: `${post.title} — ${portalName()}`,
  description: beginningOf(post.excerpt || post.content, DESCRIPTION_LENGTH),
  keywords: post.tags.join(', '),
  image: safeLink(post.image, origin),
  hasPhoto: true,
})
