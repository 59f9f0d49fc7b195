import { safeLink } from '@/ui/text/safe-link.ts'
import type { ClubContent, ClubContentItem } from './content.ts'

export const POST_KINDS = {
  announcement: { label: 'Анонс', color: 'warning' },
  news: { label: 'Новость', color: 'accent' },
}

export interface ClubPost {
  id: string
  kind: keyof typeof POST_KINDS
  title: string | null
  text: string | null
  isPinned: boolean
  link?: string
  /** The later a post, the higher. */
  order: number
}

const toPost = (item: ClubContentItem): ClubPost => {
  const meta = (item.meta_data ?? {}) as { pinned?: boolean; url?: string }
  return {
    id: item.id,
    kind: item.content_type === 'announcement' ? 'announcement' : 'news',
    title: item.title,
    text: item.content_value,
    isPinned: Boolean(meta.pinned),
    link: safeLink(meta.url),
    order: item.sort_order,
  }
}

/** A club's posts, the newest first; a page may put the pinned ones before all others. */
export function newsOf(getByType: ClubContent['getByType'], { pinnedFirst = false } = {}): ClubPost[] {
  const posts = [...getByType('announcement'), ...getByType('news')]
    .toSorted((one, other) => other.sort_order - one.sort_order)
    .map(toPost)
  return pinnedFirst ? posts.toSorted((one, other) => Number(other.isPinned) - Number(one.isPinned)) : posts
}
