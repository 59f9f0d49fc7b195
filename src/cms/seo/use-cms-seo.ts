import { backendClient } from '@/core/backend/backend-client.ts'
import type { TablesInsert } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, Refused, unwrap } from '@/core/writing/write.ts'
import { SEO_PAGE_OPTIONS } from './options.ts'

const COLUMNS =
  `id, page_slug, meta_title, meta_description, meta_keywords, og_title, og_description, og_image,
  canonical_url, robots_meta, schema_markup, updated_at` as const

export const SEO_RECORDS_KEY = ['seo-records']

const fetchSEOData = () => unwrap(backendClient.from('cms_seo').select(COLUMNS).order('page_slug'))

/** What search engines and messengers are told of one page. */
export type CmsPageSeo = Awaited<ReturnType<typeof fetchSEOData>>[number]

/** What the form of a record holds. */
export type SeoValues = Record<
  | 'page_slug'
  | 'meta_title'
  | 'meta_description'
  | 'meta_keywords'
  | 'og_title'
  | 'og_description'
  | 'og_image'
  | 'canonical_url',
  string
> & { robots_meta: NonNullable<CmsPageSeo['robots_meta']> }

export const EMPTY_SEO: SeoValues = {
  page_slug: '',
  meta_title: '',
  meta_description: '',
  meta_keywords: '',
  og_title: '',
  og_description: '',
  og_image: '',
  canonical_url: '',
  robots_meta: 'index, follow',
}

/** All stored heads, for their editors; visitors' pages read their own one. */
export const useCmsSeo = () =>
  useLiveQuery({
    queryKey: SEO_RECORDS_KEY,
    queryFn: fetchSEOData,
    follows: SEO_PAGE_OPTIONS.map(({ value }) => `page:${value}:seo` as const),
  })

/** The changed fields of a stored record, or a new one under this id; a page has one. */
export async function saveSEOData(
  stored: string | undefined,
  changes: Partial<SeoValues>,
  values: SeoValues,
  id: string,
) {
  const table = backendClient.from('cms_seo')
  try {
    return await changedRows(
      stored ? table.update(changes).eq('id', stored) : table.upsert({ ...values, id }),
    )
  } catch (error) {
    if ((error as { code?: string }).code !== '23505') throw error
    throw new Refused('У этой страницы уже есть SEO данные: измените их')
  }
}

/** For tools, whose word takes the place of what a page had; members that aren't named stay. */
export const replaceSEOData = (record: TablesInsert<'cms_seo'>) =>
  changedRows(backendClient.from('cms_seo').upsert(record, { onConflict: 'page_slug' }))
