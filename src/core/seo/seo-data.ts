import { backendClient } from '../backend/backend-client.ts'
import { useLiveQuery } from '../reading/use-live-query.ts'

/** Known once a read has shown it: a backend without this table is not asked again before a reload. */
let cmsSeoAvailable: boolean | undefined

const saysUnavailable = ({ code = '', message = '' }: { code?: string; message?: string }) =>
  code === '406' || code === 'PGRST200' || /406|Not Acceptable/.test(message)

async function readSeo(pageSlug: string) {
  const { data, error } = await backendClient
    .from('cms_seo')
    .select(
      'meta_title, meta_description, meta_keywords, canonical_url, robots_meta, og_title, og_description, og_image',
    )
    .eq('page_slug', pageSlug)
    .maybeSingle()
  if (error && !saysUnavailable(error)) throw error
  cmsSeoAvailable = !error
  return data
}

/** What administrators set for a page's head. */
export function useSeoData(pageSlug: string) {
  const query = useLiveQuery({
    queryKey: ['cms-seo', pageSlug],
    queryFn: () => readSeo(pageSlug),
    enabled: cmsSeoAvailable !== false,
    follows: `page:${pageSlug}:seo`,
  })
  return {
    seoData: query.data ?? null,
    loading: query.isLoading && !query.failureCount,
    error: query.failureReason?.message ?? null,
    refetch: query.refetch,
  }
}
