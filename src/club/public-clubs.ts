import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { safeLink } from '@/ui/text/safe-link.ts'

const SHOWN_PHOTOS = 4

const COLUMNS = `id, name, description, logo_url, emblem_id, seal_id, primary_color, total_rating,
  city, latitude, longitude, has_played,
  owner:players!don_player_id(id, name, avatar_url, elo_rating),
  members:clan_members(count), tournaments(count), active:tournaments(count),
  next:tournaments(id, name, start_time, participation_fee, buy_in),
  address:club_content(content_value), amenities:club_content(content_value),
  photos:club_content(id, content_value, title), allPhotos:club_content(count)` as const

const COLUMNS_OF_PLAYING = `${COLUMNS}, playing:tournaments!inner(id)` as const

const selectRows = (tournaments?: string[]) =>
  backendClient
    .from('clans')
    .select((tournaments ? COLUMNS_OF_PLAYING : COLUMNS) as typeof COLUMNS_OF_PLAYING)
    .eq('is_public', true)
    .eq('tournaments.is_published', true)
    .eq('active.is_current', true)
    .eq('next.is_to_come', true)
    .order('start_time', { referencedTable: 'next' })
    .limit(1, { referencedTable: 'next' })
    .eq('address.is_active', true)
    .eq('address.content_type', 'contact')
    .eq('address.content_key', 'address')
    .eq('amenities.is_active', true)
    .eq('amenities.content_type', 'amenity')
    .order('sort_order', { referencedTable: 'amenities' })
    .eq('photos.is_active', true)
    .eq('photos.content_type', 'gallery')
    .like('photos.content_key', 'photo_%')
    .neq('photos.content_value', '')
    .order('sort_order', { referencedTable: 'photos' })
    .limit(SHOWN_PHOTOS, { referencedTable: 'photos' })
    .eq('allPhotos.is_active', true)
    .eq('allPhotos.content_type', 'gallery')
    .like('allPhotos.content_key', 'photo_%')
    .neq('allPhotos.content_value', '')
    .order('total_rating', { ascending: false, nullsFirst: false })
    .order('name')
    .order('id')

/** All, or those that play some of these tournaments. */
const readRows = (tournaments?: string[]) =>
  tournaments
    ? unwrap(selectRows(tournaments).in('playing.id', tournaments))
    : readAllRows(() => selectRows())

async function readClubs(tournaments?: string[]) {
  let rows = await readRows(tournaments)
  // A tournament that was deleted no longer leads to its club, so all clubs are read.
  const isKnown = (id: string) => rows.some(({ playing }) => playing.some((one) => one.id === id))
  if (tournaments && !tournaments.every(isKnown)) rows = await readRows()
  return rows.map(({ playing: _, ...club }) => ({
    ...club,
    total_rating: club.total_rating ?? 0,
    members: club.members[0]?.count ?? 0,
    /** All that it has announced so far, and those that are ahead or being played. */
    tournaments: club.tournaments[0]?.count ?? 0,
    active: club.active[0]?.count ?? 0,
    next: club.next[0],
    address: club.address[0]?.content_value?.trim() || undefined,
    amenities: club.amenities.flatMap(({ content_value }) => content_value ?? []),
    /** The first few of `photoCount`. */
    photos: club.photos.flatMap(({ id, content_value, title }) => {
      const url = safeLink(content_value, location.href)
      return url ? [{ id, url, title }] : []
    }),
    photoCount: club.allPhotos[0]?.count ?? 0,
  }))
}

/** A club as the portal shows it to those who choose one. */
export type PublicClub = Awaited<ReturnType<typeof readClubs>>[number]

/** All public clubs, the highest rated first: catalogue, map and front page share one reading. */
export const usePublicClubs = () =>
  useLiveQuery({
    queryKey: ['public-clubs'],
    queryFn: () => readClubs(),
    readRows: readClubs,
    follows: 'tournaments:published',
    gatherMs: 5000,
  })
