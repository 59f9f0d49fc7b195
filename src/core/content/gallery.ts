/*
 * Reads the active pictures of `cms_gallery` for a live query and gives each an address that a
 * page can show. Rows pass through `readGallery`, which replaces `image_url` with `url`: addresses
 * in the first folder are looked up in `MOVED`, all others go to `resolveImageUrl`.
 */
import { backendClient } from '../backend/backend-client.ts'
import { resolveImageUrl } from '../files/images.ts'
import { useLiveQuery } from '../reading/use-live-query.ts'
import { unwrap } from '../writing/write.ts'

/** Where the pictures of the first content lay; their files have moved. */
const FIRST_FOLDER = '/src/assets/gallery/'
const MOVED: Record<string, string> = {
  'tournament-table.jpg': 'final-table',
  'team-tournament.jpg': 'final-table',
  'main-poker-room.jpg': 'hall',
  'masterclass.jpg': 'hall',
  'awards-ceremony.jpg': 'trophy',
  'registration.jpg': 'trophy',
  'vip-zone.jpg': 'vip',
  'lounge-area.jpg': 'lounge',
  'poker-chips.jpg': 'chips',
}

export function resolveGalleryUrl(stored: string): string {
  if (!stored.startsWith(FIRST_FOLDER)) return resolveImageUrl(stored)
  // Only the file name counts: '/src/assets/gallery/vip-zone.jpg' finds 'vip' and becomes
  // '/demo/vip.jpg'. A name that isn't listed keeps its stored address.
  const moved = MOVED[stored.slice(stored.lastIndexOf('/') + 1)]
  return moved ? `/demo/${moved}.jpg` : stored
}

async function readGallery() {
  const rows = await unwrap(
    backendClient
      .from('cms_gallery')
      .select('id, title, description, alt_text, image_url, category, is_featured, created_at')
      .eq('is_active', true)
      .order('display_order')
      .order('created_at', { ascending: false })
      .order('id'),
  )
  return rows.map(({ image_url, ...item }) => ({ ...item, url: resolveGalleryUrl(image_url) }))
}

/** The pictures that the platform's editors have put up, in their order. */
export const useSiteGallery = () =>
  useLiveQuery({ queryKey: ['site-gallery'], queryFn: readGallery, follows: 'site:gallery' })
