import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { useCmsContent } from '../site/cms-content.ts'
import { useSite } from '../site/site.ts'
import { writeHead } from './document-head.ts'
import { useSeoData } from './seo-data.ts'
import { SITE_DEFAULTS } from './site-defaults.ts'

interface SeoHeadProps {
  pageSlug: string
  defaultTitle?: string
  defaultDescription?: string
  defaultKeywords?: string
  /** A portrait in place of the site's banner. */
  defaultImage?: string
  structuredData?: object
}

/** Tells browsers, search engines and messengers about a page: administrators first, then the page, then the site. */
export function SeoHead({
  pageSlug,
  defaultTitle,
  defaultDescription,
  defaultKeywords,
  defaultImage,
  structuredData,
}: SeoHeadProps) {
  const { mode } = useSite()
  const { pathname, search } = useLocation()
  const { getContent } = useCmsContent(pageSlug)
  const { seoData, loading } = useSeoData(pageSlug)

  // The address is read from the window, but it is the router that knows when it changes.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (loading) return
    const site = SITE_DEFAULTS[mode]
    const title = seoData?.meta_title || getContent('seo_title') || defaultTitle || site.title
    const description =
      seoData?.meta_description || getContent('seo_description') || defaultDescription || site.description
    writeHead({
      title,
      description,
      keywords: seoData?.meta_keywords || getContent('seo_keywords') || defaultKeywords || site.keywords,
      robots: seoData?.robots_meta || 'index, follow',
      canonical: seoData?.canonical_url || location.href,
      image: seoData?.og_image || defaultImage || `${site.address}/og-image.png`,
      isPortrait: !seoData?.og_image && Boolean(defaultImage),
      brand: site.brand,
      shared: {
        title: seoData?.og_title || title,
        description: seoData?.og_description || description,
      },
      structuredData: structuredData ?? site.structuredData(description),
    })
  }, [
    mode,
    pathname,
    search,
    seoData,
    loading,
    getContent,
    defaultTitle,
    defaultDescription,
    defaultKeywords,
    defaultImage,
    structuredData,
  ])
  return null
}
