import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { resolveImageUrl } from '@/core/files/images.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Picture } from '@/ui/pictures.ts'

/** Until the platform's editors have put up their own. */
const DEFAULT_GALLERY: Picture[] = [
  { id: '1', title: 'Турнирный стол', url: '/demo/final-table.jpg' },
  { id: '2', title: 'VIP зона', url: '/demo/vip.jpg' },
  { id: '3', title: 'Зона отдыха', url: '/demo/lounge.jpg' },
  { id: '4', title: 'Главный покерный зал', url: '/demo/hall.jpg' },
]

async function readGallery(): Promise<Picture[]> {
  const rows = await unwrap(
    backendClient
      .from('cms_gallery')
      .select('id, title, image_url')
      .eq('is_active', true)
      .order('created_at', { ascending: false })
      .order('id'),
  )
  return rows.map(({ id, title, image_url }) => ({ id, title, url: resolveImageUrl(image_url) }))
}

/** The halls in pictures. */
export function useGallery(): readonly Picture[] | undefined {
  const { data, isError } = useQuery({ queryKey: ['gallery'], queryFn: readGallery })
  return isError || data?.length === 0 ? DEFAULT_GALLERY : data
}
