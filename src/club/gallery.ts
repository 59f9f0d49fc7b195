import { safeLink } from '@/ui/text/safe-link.ts'
import type { ClubContent } from './content.ts'

export const MAX_GALLERY_PHOTOS = 10

/** What a club shows of itself: its photos in their order, and one video. */
export function galleryOf(getByType: ClubContent['getByType']) {
  const items = getByType('gallery')
  return {
    photos: items.flatMap(({ id, content_key, content_value, title }) => {
      const url = content_key.startsWith('photo_') && safeLink(content_value, location.href)
      return url ? [{ id, url, title: title || undefined, alt: title || 'Фото клуба' }] : []
    }),
    video: safeLink(
      items.find(({ content_key, content_value }) => content_key === 'video_url' && content_value)
        ?.content_value,
    ),
  }
}
