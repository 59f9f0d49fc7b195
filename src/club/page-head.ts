import { composePageHead, type PageHead } from '@/core/seo/page-head.ts'
import type { PageName } from '@/core/seo/page-name.ts'
import type { SiteMode } from '@/core/site/site-mode.ts'
import { safeLink } from '../ui/text/safe-link.ts'
import { findClubAddress, getClubPageAddress } from './club-address.ts'
import type { ClubRecord } from './served-club.ts'

/** A club has one name, wherever it is opened: an address of its own, or else its page on the platform. */
function nameClub(club: ClubRecord, origin: URL): PageName {
  return { address: new URL(getClubPageAddress(club, origin)).href, isFindable: club.is_public }
}

const placeOf = ({ city, latitude, longitude }: ClubRecord): Record<string, string> => ({
  ...(city && { 'geo.placename': city }),
  ...(latitude && longitude && { 'geo.position': `${latitude};${longitude}` }),
})

/** What a club's page says of itself where its owner has not worded it. */
export const pageWordsOf = (name: string) => ({
  title: `${name} — Покерный клуб`,
  description: `${name} — покерный клуб. Турниры, рейтинги, расписание игр. Присоединяйтесь!`,
  keywords: `покер, покерный клуб, ${name}, турниры, рейтинг`,
})

/** How a club's page introduces itself, in the browser and wherever its link is shared. */
export function describeClubPage(
  club: ClubRecord,
  { mode, origin }: { mode: SiteMode; origin: string },
): PageHead & { icon?: string } {
  const { clan_seo: seo } = club
  // Messengers take no address without a host, and nothing that could run.
  const absolute = (link: string | null | undefined) => (link ? safeLink(link, origin) : undefined)
  const name = nameClub(club, new URL(origin))
  const words = pageWordsOf(club.name)
  const head = composePageHead({
    mode,
    ...name,
    stored: seo && { ...seo, og_image: absolute(seo.og_image) ?? null, robots_meta: seo.robots_directives },
    page: {
      ...words,
      description: club.description || [club.city, words.description].filter(Boolean).join('. '),
      image: absolute(club.logo_url),
      place: placeOf(club),
      structuredData:
        seo?.schema_markup && typeof seo.schema_markup === 'object'
          ? seo.schema_markup
          : {
              '@context': 'https://schema.org',
              '@type': 'Organization',
              name: club.name,
              url: name.address,
            },
    },
  })
  // At an address of its own it is all there is.
  const brand = findClubAddress(club, new URL(origin)) ? club.name : head.brand
  return { ...head, brand, icon: absolute(seo?.favicon_url) }
}
