import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useCmsContent } from '../site/cms-content.ts'
import { useSite } from '../site/site.ts'
import { writeHead } from './document-head.ts'
import { composePageHead } from './page-head.ts'
import { findSitePage } from './pages.ts'
import { useSeoData } from './seo-data.ts'

interface SeoHeadProps {
  pageSlug: string
  /** For pages that tell of somebody or something; all others stand in the table of pages. */
  defaultTitle?: string
  defaultDescription?: string
  defaultKeywords?: string
  /** In place of the site's banner: a portrait, unless `hasPhoto` says more. */
  defaultImage?: string
  hasPhoto?: boolean
  structuredData?: object
}

/** Tells browsers, search engines and messengers about a page. */
export function SeoHead(props: SeoHeadProps) {
  const { pageSlug, defaultTitle, defaultDescription, defaultKeywords, structuredData } = props
  const { defaultImage, hasPhoto } = props
  const { mode } = useSite()
  const { pathname, search } = useLocation()
  const { content } = useCmsContent(pageSlug)
  const { seoData, loading } = useSeoData(pageSlug)

  // The address is read from the window, but it is the router that knows when it changes.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (loading) return
    const page = findSitePage(mode, 'slug', pageSlug)
    writeHead(
      composePageHead({
        mode,
        address: location.href,
        stored: seoData,
        texts: content,
        page: {
          title: defaultTitle ?? page?.title,
          description: defaultDescription ?? page?.description,
          keywords: defaultKeywords ?? page?.keywords,
          image: defaultImage,
          hasPhoto,
          structuredData,
        },
      }),
    )
  }, [
    mode,
    pathname,
    search,
    pageSlug,
    seoData,
    loading,
    content,
    defaultTitle,
    defaultDescription,
    defaultKeywords,
    defaultImage,
    hasPhoto,
    structuredData,
  ])
  return null
}
