import { useSiteGallery } from '@/core/content/gallery.ts'
import type { Picture } from '@/ui/pictures/pictures.ts'

/** Until the platform's editors have put up their own. */
const DEFAULT_GALLERY: Picture[] = [
  { id: '1', title: 'Турнирный стол', url: '/demo/final-table.jpg' },
  { id: '2', title: 'VIP зона', url: '/demo/vip.jpg' },
  { id: '3', title: 'Зона отдыха', url: '/demo/lounge.jpg' },
  { id: '4', title: 'Главный покерный зал', url: '/demo/hall.jpg' },
]

/** The halls in pictures, the newest first. */
export function useGallery(): readonly Picture[] | undefined {
  const { data, isError } = useSiteGallery()
  if (isError || data?.length === 0) return DEFAULT_GALLERY
  return data?.toSorted((one, other) => Date.parse(other.created_at) - Date.parse(one.created_at))
}
