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

/** So many of them players can read; older ones give way to them. */
export const SHOWN_NEWS = 6

/** A club's posts: those that are pinned, then the others, the newest first. */
export const newsOf = (getByType: ClubContent['getByType']): ClubPost[] =>
  [...getByType('announcement'), ...getByType('news')]
    .map(toPost)
    .toSorted((one, other) => Number(other.isPinned) - Number(one.isPinned) || other.order - one.order)
