/*
 * Holds the blank SEO values and the two functions that fill them from the club. Both are pure:
 * they return new objects and leave it to the caller to put them into a form. They choose with ||,
 * because an unset text is '' here; for the markup, a club without a logo gets og_image, and a
 * blank meta_description gives way to og_description.
 */
import { findClubAddress } from '@/club/club-address.ts'
import { pageWordsOf } from '@/club/page-head.ts'

export const DEFAULT_CLUB_SEO = {
  meta_title: '',
  meta_description: '',
  meta_keywords: '',
  og_title: '',
  og_description: '',
  og_image: '',
  favicon_url: '',
  robots_directives: 'index, follow',
  schema_markup: null as object | null,
}

/**
 * Derived from the blank values; the cast on schema_markup there is what lets the field hold an
 * object as well as null.
 */
export type ClubSeoValues = typeof DEFAULT_CLUB_SEO

interface DescribedClub {
  name: string
  logo_url: string | null
  subdomain: string | null
  custom_domain: string | null
}

/** Words for the fields that are still empty; what was typed stays. */
export function autofillClubSeo(values: ClubSeoValues, { name, logo_url }: DescribedClub): ClubSeoValues {
  // Standard words depend on the club's name alone. Favicon, robots and markup aren't filled here
  // and pass through with the spread.
  const words = pageWordsOf(name)
  return {
    ...values,
    meta_title: values.meta_title || words.title,
    meta_description: values.meta_description || words.description,
    meta_keywords: values.meta_keywords || words.keywords,
    og_title: values.og_title || name,
    og_description: values.og_description || `Покерный клуб ${name}. Турниры и игры каждый день.`,
    og_image: values.og_image || logo_url || '',
  }
}

/** The club as search engines like it described. */
export const generateClubSchemaMarkup = (
  values: ClubSeoValues,
  club: DescribedClub,
  seenFrom: Pick<Location, 'hostname' | 'port'>,
) => ({
  '@context': 'https://schema.org',
  '@type': 'Organization',
  name: club.name,
  url: findClubAddress(club, seenFrom) ?? '',
  logo: club.logo_url || values.og_image,
  description: values.meta_description || values.og_description,
  sameAs: [],
})
