import { safeLink } from '@/ui/text/safe-link.ts'
import { siteName } from '../site/platform-name.ts'
import type { SiteMode } from '../site/site-mode.ts'
import type { PageName } from './page-name.ts'
import { siteDefaults } from './site-defaults.ts'

/** All that a page's head says, whoever writes it: the browser or the server. */
export interface PageHead {
  title: string
  description: string
  keywords: string
  robots: string
  canonical: string
  image: string
  /** Messengers show a portrait small; only of banners the size is known. */
  imageKind: 'banner' | 'photo' | 'portrait'
  /** What the site is called. */
  brand: string
  /** Where it is about, as search engines ask for it. */
  place: Record<string, string>
  shared: { title: string; description: string }
  structuredData: object
  /** The largest picture of its first screen: the server has it fetched along with the scripts. */
  hero?: string
}

/** What administrators have stored for a page. */
export interface StoredHead {
  meta_title: string | null
  meta_description: string | null
  meta_keywords: string | null
  og_title: string | null
  og_description: string | null
  og_image: string | null
  canonical_url?: string | null
  robots_meta?: string | null
}

export interface HeadSources extends PageName {
  mode: SiteMode
  stored?: StoredHead | null
  texts?: Partial<Record<'seo_title' | 'seo_description' | 'seo_keywords', string>>
  page?: {
    title?: string
    description?: string
    keywords?: string
    image?: string
    /** The image is a photo rather than a portrait or logo. */
    hasPhoto?: boolean
    structuredData?: object
    hero?: string
    /** Where it is; without it: in Moscow. */
    place?: PageHead['place']
  }
}

const MOSCOW = { 'geo.region': 'RU-MOW', 'geo.placename': 'Москва', 'geo.position': '55.7558;37.6176' }

/** Administrators first, then the page itself, then the site. */
export function composePageHead(sources: HeadSources): PageHead {
  const { mode, address, isFindable, stored, texts = {}, page = {} } = sources
  const site = siteDefaults(mode)
  const title = stored?.meta_title || texts.seo_title || page.title || site.title
  const description =
    stored?.meta_description || texts.seo_description || page.description || site.description
  // Platform and portal share one record for their start pages, and each has an address of its own.
  const canonical = safeLink(stored?.canonical_url, address)
  return {
    title,
    description,
    keywords: stored?.meta_keywords || texts.seo_keywords || page.keywords || site.keywords,
    robots: isFindable ? stored?.robots_meta || 'index, follow' : 'noindex, nofollow',
    canonical: canonical && new URL(canonical).host === new URL(address).host ? canonical : address,
    image: stored?.og_image || page.image || `${site.address}/og-image.png`,
    imageKind: stored?.og_image || !page.image ? 'banner' : page.hasPhoto ? 'photo' : 'portrait',
    brand: siteName(mode),
    place: page.place ?? MOSCOW,
    shared: { title: stored?.og_title || title, description: stored?.og_description || description },
    structuredData: page.structuredData ?? site.structuredData(description),
    hero: page.hero,
  }
}

/** The `meta` elements of a head, by the attribute that names them. */
export function metaTagsOf(head: PageHead) {
  const { title, description, canonical, image, imageKind, shared } = head
  return {
    name: {
      description,
      keywords: head.keywords,
      robots: head.robots,
      author: head.brand,
      ...head.place,
      'twitter:card': imageKind === 'portrait' ? 'summary' : 'summary_large_image',
      'twitter:title': title,
      'twitter:description': description,
      'twitter:image': image,
    },
    property: {
      'og:title': shared.title,
      'og:description': shared.description,
      'og:type': 'website',
      'og:url': canonical,
      'og:site_name': head.brand,
      'og:locale': 'ru_RU',
      'og:image': image,
      ...(imageKind === 'banner' && { 'og:image:width': '1200', 'og:image:height': '630' }),
      'og:image:alt': title,
    },
  }
}
