import { useCallback, useMemo } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables, TablesInsert } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'

/** A text, a contact, a picture or a setting of a club, known by club, type and key. */
export type ClubContentItem = Tables<'club_content'>

/** What `club_content` holds, by type. */
export type ContentType =
  | 'announcement'
  | 'news'
  | 'contact'
  | 'gallery'
  | 'amenity'
  | 'pwa'
  | 'desktop'
  | 'rules'
  | 'qa'
  | 'mission'
  | 'values'
  | 'features'

export const clubContentKey = (clubId: string) => ['club', clubId, 'content']

/** The installed app's settings may hold whole pictures, and only its manifest needs them. */
const readShown = (clubId: string) =>
  unwrap(
    backendClient
      .from('club_content')
      .select('*')
      .eq('clan_id', clubId)
      .eq('is_active', true)
      .neq('content_type', 'pwa')
      .order('sort_order')
      .order('created_at'),
  )

const readAll = (clubId: string) =>
  unwrap(
    backendClient
      .from('club_content')
      .select('*')
      .eq('clan_id', clubId)
      .order('content_type')
      .order('sort_order')
      .order('created_at'),
  )

function useContent(clubId: string, part: string, read: (clubId: string) => Promise<ClubContentItem[]>) {
  const query = useLiveQuery({
    queryKey: [...clubContentKey(clubId), part],
    queryFn: () => read(clubId),
    follows: `club:${clubId}:content`,
    enabled: Boolean(clubId),
  })
  const content = useMemo(() => query.data ?? [], [query.data])
  const getByType = useCallback(
    (type: ContentType) => content.filter(({ content_type }) => content_type === type),
    [content],
  )
  return { query, content, getByType }
}

/** What a club's visitors see, kept current: one reading for all screens that show a part of it. */
export function useClubContent(clubId: string) {
  const shown = useContent(clubId, 'shown', readShown)
  const { content } = shown
  const getByKey = useCallback(
    (type: ContentType, key: string) =>
      content.find(({ content_type, content_key }) => content_type === type && content_key === key),
    [content],
  )
  return { ...shown, getByKey }
}

export type ClubContent = ReturnType<typeof useClubContent>

/** For the staff: also what is hidden from visitors. */
export const useClubContentEditor = (clubId: string) => useContent(clubId, 'all', readAll)

type SavedItem = Omit<TablesInsert<'club_content'>, 'clan_id' | 'content_type' | 'id'> & {
  content_type: ContentType
}

/** Stores items of one club together; what is stored already under the same type and key is changed. */
export const saveClubContent = (clubId: string, items: SavedItem[]) =>
  changedRows(
    backendClient.from('club_content').upsert(
      items.map(({ title, ...item }) => ({ ...item, title: title ?? '', clan_id: clubId })),
      { onConflict: 'clan_id,content_type,content_key' },
    ),
  )

/** Where a new item stands: after all others, also when some of them are gone. */
export const orderAfter = (items: readonly Pick<ClubContentItem, 'sort_order'>[]) =>
  Math.max(0, ...items.map(({ sort_order }) => sort_order)) + 1

/** Adds a new item. Sent again with the same id, it makes no second one. */
export const addClubContent = (clubId: string, id: string, item: SavedItem) =>
  changedRows(backendClient.from('club_content').upsert({ ...item, id, clan_id: clubId }))

/** Changes a stored item, also its type. */
export const changeClubContent = (id: string, change: Partial<Omit<SavedItem, 'content_key'>>) =>
  changedRows(backendClient.from('club_content').update(change).eq('id', id))

/** Of which types the club has written something, though it may be hidden now. */
export const useWrittenTypes = (clubId: string) =>
  useLiveQuery({
    queryKey: [...clubContentKey(clubId), 'types'],
    queryFn: () => unwrap(backendClient.rpc('written_types', { p_clan_id: clubId })),
    follows: `club:${clubId}:content`,
  })

export const deleteClubContent = (
  clubId: string,
  { content_type, content_key }: Pick<SavedItem, 'content_type' | 'content_key'>,
) =>
  changedRows(
    backendClient.from('club_content').delete().match({ clan_id: clubId, content_type, content_key }),
  )
