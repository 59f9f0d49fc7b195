const SITE = globalThis.location?.origin
const ORGANIZATION = `${SITE}/#organization`

/** What search engines learn of the portal at its front page. */
export const HOME_HEAD = {
  pageSlug: 'home',
  structuredData: {
    '@context': 'https://schema.org',
    '@graph': [
      {
        '@type': 'Organization',
        '@id': ORGANIZATION,
        name: 'Кортаро',
        url: SITE,
        description: 'Агрегатор покера — клубы, турниры, рейтинги',
      },
      {
        '@type': 'WebSite',
        '@id': `${SITE}/#website`,
        url: SITE,
        name: 'Кортаро',
        publisher: { '@id': ORGANIZATION },
        inLanguage: 'ru-RU',
      },
    ],
  },
}
