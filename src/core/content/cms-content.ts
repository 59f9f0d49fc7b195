import { useCallback } from 'react'
import { backendClient } from '../backend/backend-client.ts'
import { createLogger } from '../logger.ts'
import { keepCopy } from '../reading/kept-copy.ts'
import { useLiveQuery } from '../reading/use-live-query.ts'
import { unwrap } from '../writing/write.ts'
import { readTexts, TEXT_COLUMNS } from './page-texts.ts'
import { textsKey } from './texts-key.ts'

const log = createLogger('CMS')

/** Texts of one page by key. */
type PageContent = Record<string, string>

const CMS_CACHE_TTL_MS = 300_000
const NO_TEXTS: PageContent = {}

const copyOf = (pageSlug: string) =>
  keepCopy<PageContent>(`cms_content_${pageSlug}`, {
    maxAgeMs: CMS_CACHE_TTL_MS,
    log,
    title: 'CMS content',
    field: 'content',
  })

async function readContent(pageSlug: string): Promise<PageContent> {
  const rows = await unwrap(
    backendClient
      .from('cms_content')
      .select(TEXT_COLUMNS)
      .eq('page_slug', pageSlug)
      .eq('is_active', true)
      .eq('is_sample', false)
      // The articles of the blog are long, and read by themselves.
      .neq('content_key', 'posts')
      .order('id'),
  )
  const content = readTexts(rows)
  copyOf(pageSlug).write(content)
  return content
}

/** The texts that administrators wrote for a public page; a page brings its own for what they left out. */
export function useCmsContent(pageSlug: string) {
  const query = useLiveQuery({
    queryKey: textsKey(pageSlug),
    queryFn: () => readContent(pageSlug),
    initialData: () => copyOf(pageSlug).read()?.data,
    // Shown until the texts are read, which happens at once: editors may have changed them since.
    initialDataUpdatedAt: 0,
    follows: `page:${pageSlug}:content`,
  })
  const content = query.data ?? NO_TEXTS
  return {
    ...query,
    content,
    getContent: useCallback((key: string, fallback = '') => content[key] || fallback, [content]),
  }
}
