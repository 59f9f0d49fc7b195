import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useCmsContent } from '../content/cms-content.ts'
import { useSite } from '../site/site.ts'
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
    let isShown = true
    // The server has written the head of the first page, so the texts of all pages come after what is seen.
    import('./site-head.ts').then(({ writeSiteHead }) => {
      if (!isShown) return
      writeSiteHead(mode, pageSlug, {
        stored: seoData,
        texts: content,
        page: {
          title: defaultTitle,
          description: defaultDescription,
          keywords: defaultKeywords,
          image: defaultImage,
          hasPhoto,
          structuredData,
        },
      })
    })
    return () => {
      isShown = false
    }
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
