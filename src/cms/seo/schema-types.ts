/**
 * Keeps a starting JSON-LD object for each kind of description and lays typed parameters over it.
 * The list is the single source of the ids: SchemaTypeId is derived from it, so a new entry widens
 * the type by itself. mergeSchemaParameters walks both objects together, going deeper wherever a
 * parameter is itself an object. It builds new objects and never writes into a template, which
 * matters because the templates are module-wide constants.
 */
export type Markup = Record<string, unknown>

const SCHEMA = 'https://schema.org'
const CONTEXT = { '@context': SCHEMA }
/**
 * One object stands in three templates, so changing it in place would change all of them; the
 * merge copies it instead.
 */
const ADDRESS = {
  '@type': 'PostalAddress',
  streetAddress: '',
  addressLocality: '',
  postalCode: '',
  addressCountry: '',
}

/** What search engines can be told, with all that their descriptions have room for. */
export const SCHEMA_TYPES = [
  {
    id: 'organization',
    name: 'Организация',
    description: 'Информация о вашей организации или покерном клубе',
    template: {
      ...CONTEXT,
      '@type': 'Organization',
      name: '',
      url: '',
      logo: '',
      description: '',
      address: ADDRESS,
      contactPoint: { '@type': 'ContactPoint', telephone: '', contactType: 'customer service' },
      sameAs: [],
    },
  },
  {
    id: 'event',
    name: 'Покерный турнир',
    description: 'Структурированные данные для покерных турниров',
    template: {
      ...CONTEXT,
      '@type': 'SportsEvent',
      name: '',
      description: '',
      startDate: '',
      endDate: '',
      eventStatus: `${SCHEMA}/EventScheduled`,
      eventAttendanceMode: `${SCHEMA}/OfflineEventAttendanceMode`,
      location: { '@type': 'Place', name: '', address: ADDRESS },
      organizer: { '@type': 'Organization', name: '' },
      offers: { '@type': 'Offer', price: '', priceCurrency: 'RUB', availability: `${SCHEMA}/InStock` },
    },
  },
  {
    id: 'local_business',
    name: 'Местный бизнес',
    description: 'Покерный клуб как местный бизнес',
    template: {
      ...CONTEXT,
      '@type': 'LocalBusiness',
      name: '',
      description: '',
      url: '',
      telephone: '',
      address: ADDRESS,
      geo: { '@type': 'GeoCoordinates', latitude: '', longitude: '' },
      openingHours: [],
      priceRange: '$$',
    },
  },
  {
    id: 'review',
    name: 'Отзывы',
    description: 'Отзывы о покерном клубе или турнирах',
    template: {
      ...CONTEXT,
      '@type': 'Review',
      reviewRating: { '@type': 'Rating', ratingValue: '', bestRating: '5' },
      author: { '@type': 'Person', name: '' },
      reviewBody: '',
      itemReviewed: { '@type': 'LocalBusiness', name: '' },
    },
  },
  {
    id: 'faq',
    name: 'FAQ',
    description: 'Часто задаваемые вопросы о покере',
    template: {
      ...CONTEXT,
      '@type': 'FAQPage',
      mainEntity: [{ '@type': 'Question', name: '', acceptedAnswer: { '@type': 'Answer', text: '' } }],
    },
  },
  {
    id: 'article',
    name: 'Статья',
    description: 'Статьи и блог посты о покере',
    template: {
      ...CONTEXT,
      '@type': 'Article',
      headline: '',
      description: '',
      image: '',
      author: { '@type': 'Person', name: '' },
      publisher: { '@type': 'Organization', name: '', logo: { '@type': 'ImageObject', url: '' } },
      datePublished: '',
      dateModified: '',
    },
  },
] as const

/**
 * The ids stay literal only through `as const` above; without it this would be plain string.
 */
export type SchemaTypeId = (typeof SCHEMA_TYPES)[number]['id']

/**
 * typeof also says 'object' for null and for arrays. Both are ruled out here, so an array such as
 * openingHours replaces the template's whole list and isn't merged item by item.
 */
const isMarkup = (value: unknown): value is Markup =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The template with what was typed in its place; what is empty leaves the template's word. */
export function mergeSchemaParameters(template: Markup, parameters: Markup): Markup {
  // Drops falsy values: '', null, undefined, 0 and false. An empty array is truthy, so it does
  // replace the template's list.
  const typed = Object.entries(parameters)
    .filter(([, value]) => value)
    .map(([name, value]) => {
      // Where the template has no object under this name, the value is merged into {}, which still
      // strips its empty members. An object with nothing but empty members thus leaves the
      // template's own object in place.
      const own = template[name]
      return [name, isMarkup(value) ? mergeSchemaParameters(isMarkup(own) ? own : {}, value) : value]
    })
  // The later spread wins. Over the event template, { offers: { price: '5000', priceCurrency: '' }
  // } sets the price, while 'RUB' and the availability stay. Members that the template doesn't
  // know are added after its own.
  return { ...template, ...Object.fromEntries(typed) }
}
