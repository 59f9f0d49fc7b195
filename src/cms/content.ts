import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Json, Tables, TablesInsert } from '@/core/backend/database.types.ts'
import type { Subject } from '@/core/reading/live-changes.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { counted, plural } from '@/ui/text/format.ts'

/** One text of one page, shown or hidden. */
export type CmsContentItem = Tables<'cms_content'>

export const SITE_CONTENT_KEY = ['site-content']

export const ITEMS = ['элемент', 'элемента', 'элементов'] as const

export const describeCreated = (count: number) =>
  `${plural(count, ['Создан', 'Создано', 'Создано'])} ${counted(count, ITEMS)} контента`

/** All texts of some pages as they are now, hidden ones too. `leftOut` names a long one that is read by itself. */
export const readContent = (pages: readonly string[], leftOut = '') =>
  readAllRows(() =>
    backendClient
      .from('cms_content')
      .select('*')
      .in('page_slug', [...pages])
      .neq('content_key', leftOut)
      .order('page_slug')
      .order('content_key')
      .order('id'),
  )

/** The same for their editors; visitors' pages read their own with `useCmsContent`. */
export const useCmsContentAdmin = (pages: readonly string[], leftOut?: string) =>
  useLiveQuery({
    queryKey: [...SITE_CONTENT_KEY, ...pages, { leftOut }],
    queryFn: () => readContent(pages, leftOut),
    follows: pages.map((page): Subject => `page:${page}:content`),
  })

/** What visitors see of them, by key. */
export const visibleTexts = (items: readonly CmsContentItem[]): Record<string, string> =>
  Object.fromEntries(
    items
      .filter(({ is_active }) => is_active)
      .map(({ content_key, content_value }) => [content_key, content_value ?? '']),
  )

export interface SavedText {
  content_key: string
  /** Null deletes the text. */
  content_value: string | null
  content_type?: CmsContentItem['content_type']
  meta_data?: Json
  /** No page shows it until an editor has changed it. */
  is_sample?: boolean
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

/** Whoever changes a sample has made it his own. */
const OWN = { is_sample: false }

/** Stores several changed rows, all of them or none. */
export const saveItems = (items: readonly CmsContentItem[]) =>
  changedRows(backendClient.from('cms_content').upsert(items.map((item) => ({ ...item, ...OWN }))))

export const changeContent = (id: string, changes: Partial<CmsContentItem>) =>
  changedRows(
    backendClient
      .from('cms_content')
      .update({ ...changes, ...OWN })
      .eq('id', id),
  )

export const addContent = (items: TablesInsert<'cms_content'>[]) =>
  changedRows(backendClient.from('cms_content').upsert(items))
