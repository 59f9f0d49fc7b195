import { useQuery } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json, Tables } from '@/core/backend/database.types.ts'
import { groupBy } from '@/core/group-by.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'

/** One text of one page, shown or hidden. */
export type CmsContentItem = Tables<'cms_content'>

export const SITE_CONTENT_KEY = ['site-content']

const fetchContent = () =>
  readAllRows(() =>
    backendClient.from('cms_content').select('*').order('page_slug').order('content_key').order('id'),
  )

/** All texts of the site's pages, for their editors; visitors' pages read their own with `useCmsContent`. */
export function useCmsContentAdmin() {
  const query = useQuery({ queryKey: SITE_CONTENT_KEY, queryFn: fetchContent })
  return { query, pages: groupBy(query.data ?? [], ({ page_slug }) => page_slug) }
}

export interface SavedText {
  content_key: string
  /** Without one the text goes. */
  content_value: string | null
  content_type?: CmsContentItem['content_type']
  meta_data?: Json
}

/**
 * Stores the texts of a page together; those that aren't named stay, hidden ones too. `replaces` names the beginning
 * of keys of which only the named ones stay.
 */
export const savePageContent = (page: string, items: SavedText[], replaces?: string) =>
  unwrap(
    backendClient.rpc('save_page_content', {
      p_page_slug: page,
      p_items: items as unknown as Json,
      p_replaces: replaces,
    }),
  )

export const changeContent = (
  id: string,
  changes: Partial<Pick<CmsContentItem, 'content_value' | 'is_active'>>,
) => changedRows(backendClient.from('cms_content').update(changes).eq('id', id).select('id'))

export const addContent = (
  item: Pick<CmsContentItem, 'page_slug' | 'content_key' | 'content_value' | 'content_type' | 'is_active'>,
) => changedRows(backendClient.from('cms_content').insert(item).select('id'))

export const deleteContent = (id: string) =>
  changedRows(backendClient.from('cms_content').delete().eq('id', id).select('id'))
