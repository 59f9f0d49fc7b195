/*
 * Gathers what is known of the current page in the browser, composes its head and writes it into
 * the document.
 */
import type { SiteMode } from '../site/site-mode.ts'
import { writeHead } from './document-head.ts'
import { composePageHead, type HeadSources } from './page-head.ts'
import { nameSitePage } from './page-name.ts'
import { findSitePage } from './pages.ts'

/** What a page says of itself comes before what the table of pages says of it. */
export function writeSiteHead(
  mode: SiteMode,
  pageSlug: string,
  sources: Pick<HeadSources, 'stored' | 'texts' | 'page'>,
) {
  const { page = {} } = sources
  const listed = findSitePage(mode, 'slug', pageSlug)
  // `??` passes on only what is missing. An empty title stays empty here, and `composePageHead`
  // then takes the site's, not the listed one.
  const title = page.title ?? listed?.title
  const description = page.description ?? listed?.description
  const keywords = page.keywords ?? listed?.keywords
  const structuredData = page.structuredData ?? listed?.structuredData
  writeHead(
    composePageHead({
      ...sources,
      mode,
      ...nameSitePage(mode, location.href),
      page: { ...page, title, description, keywords, structuredData },
    }),
  )
}
