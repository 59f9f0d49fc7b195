import { composePageHead, type PageHead, type StoredHead } from '@/core/seo/page-head.ts'
import type { SiteMode } from '@/core/site/site-mode.ts'
import { safeLink } from '../ui/safe-link.ts'

interface DescribedClub {
  name: string
  description: string | null
  logo_url: string | null
}

/** What the club's owner has worded himself. */
export interface ClubSeo extends StoredHead {
  favicon_url: string | null
  robots_directives: string | null
  schema_markup: unknown
}

export const CLUB_SEO_COLUMNS =
  'meta_title, meta_description, meta_keywords, og_title, og_description, og_image, favicon_url, robots_directives, schema_markup'

const HIDDEN = 'noindex, nofollow'

/** How a club's page introduces itself, in the browser and wherever its link is shared. */
export function describeClubPage(
  club: DescribedClub,
  seo: ClubSeo | null | undefined,
  { mode, address }: { mode: SiteMode; address: string },
): PageHead & { icon?: string } {
  // Messengers take no address without a host, and nothing that could run.
  const absolute = (link: string | null | undefined) => (link ? safeLink(link, address) : undefined)
  const head = composePageHead({
    mode,
    address,
    stored: seo && { ...seo, og_image: absolute(seo.og_image) ?? null, robots_meta: seo.robots_directives },
    page: {
      title: `${club.name} — Покерный клуб`,
      description:
        club.description ||
        `${club.name} — покерный клуб. Турниры, рейтинги, расписание игр. Присоединяйтесь!`,
      keywords: `покер, покерный клуб, ${club.name}, турниры, рейтинг`,
      image: absolute(club.logo_url),
      structuredData:
        seo?.schema_markup && typeof seo.schema_markup === 'object'
          ? seo.schema_markup
          : { '@context': 'https://schema.org', '@type': 'Organization', name: club.name, url: address },
    },
  })
  // Clubs are found at their own addresses; the portal's pages of them would only stand in their way.
  return { ...head, robots: mode === 'aggregator' ? HIDDEN : head.robots, icon: absolute(seo?.favicon_url) }
}
