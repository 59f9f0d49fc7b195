/*
 * Gives the gallery its categories, with 'all' for no filter, and its samples, whose picture
 * address doubles as `id` and so must differ between them.
 */
import { SAMPLE_GALLERY_ITEMS } from '@/cms/gallery/categories.ts'

export const CATEGORIES = [
  { value: 'all', label: 'Все фото' },
  { value: 'tournament', label: 'Турниры' },
  { value: 'vip', label: 'VIP' },
  { value: 'lounge', label: 'Лаунж' },
  { value: 'events', label: 'События' },
  { value: 'general', label: 'Общие' },
] as const

/** Until the platform's editors have put up their own. */
export const BUILT_IN = SAMPLE_GALLERY_ITEMS.map(({ image_url: url, ...item }) => ({ ...item, id: url, url }))
