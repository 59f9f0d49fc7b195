/*
 * Gives each site its general title, description, keywords and structured data, the last resort of
 * `composePageHead` when neither administrators nor the page say anything. The texts are built
 * around the site's name on each call. `structuredData` is a function because it takes the
 * description that was finally chosen for the page, which may not be the general one.
 */
import { inLatin } from '../site/in-latin.ts'
import { siteName, UNNAMED } from '../site/platform-name.ts'
import { PLATFORM_ADDRESS, PORTAL_ADDRESS } from '../site/settings.ts'
import type { SiteMode } from '../site/site-mode.ts'

interface SiteDefaults {
  /**
   * `/og-image.png` is appended to it for the banner, so a closing slash here would be doubled.
   */
  address: string
  title: string
  description: string
  keywords: string
  /** What search engines are told when a page says nothing of its own. */
  structuredData(description: string): object
}

const CONTEXT = 'https://schema.org'
const RUSSIA = { '@type': 'Country', name: 'Россия' }

const describeSites = (name: string): Record<SiteMode, SiteDefaults> => ({
  aggregator: {
    address: PORTAL_ADDRESS,
    title: `${name} — агрегатор покерных клубов Москвы`,
    description: `${name} — расписание турниров, рейтинг игроков и каталог покерных клубов Москвы. Результаты в реальном времени.`,
    keywords:
      'покерные клубы москва, турниры покер москва, рейтинг покер игроков, расписание турниров покер, агрегатор покера',
    // `{search_term_string}` below has no `$` and stays in the address as it is. Search engines
    // put the sought words there, and `query-input` has to call it by the same name.
    structuredData: (description) => ({
      '@context': CONTEXT,
      '@type': 'WebSite',
      name,
      alternateName: inLatin(name),
      description,
      url: PORTAL_ADDRESS,
      inLanguage: 'ru',
      publisher: { '@type': 'Organization', name, url: PORTAL_ADDRESS },
      about: {
        '@type': 'Thing',
        name: 'Покерные клубы Москвы',
        description: 'Агрегатор покерных клубов с расписанием турниров и рейтингом игроков',
      },
      areaServed: { '@type': 'City', name: 'Москва', containedInPlace: RUSSIA },
      potentialAction: {
        '@type': 'SearchAction',
        target: `${PORTAL_ADDRESS}/clans?q={search_term_string}`,
        'query-input': 'required name=search_term_string',
      },
    }),
  },
  platform: {
    address: PLATFORM_ADDRESS,
    title: `${name} — система управления покерным клубом`,
    description: `${name} — платформа для управления покерными клубами. Турниры, рейтинги, аналитика и Mini App.`,
    keywords: `покерная платформа, управление покерным клубом, турниры покер, рейтинг RPS, ${name === UNNAMED.platform ? 'таврелло' : name}`,
    // `/terms` lists no structured data, so on the platform its head describes the software, with
    // the description of the terms.
    structuredData: (description) => ({
      '@context': CONTEXT,
      '@type': 'SoftwareApplication',
      name,
      alternateName: `${name} Platform`,
      applicationCategory: 'BusinessApplication',
      description,
      url: PLATFORM_ADDRESS,
      operatingSystem: 'Web',
      offers: {
        '@type': 'Offer',
        name: 'Платформа управления покерным клубом',
        description: 'Таймеры, рейтинги, аналитика и Mini App для клубов',
      },
      publisher: { '@type': 'Organization', name, url: PLATFORM_ADDRESS },
      areaServed: RUSSIA,
    }),
  },
})

/**
 * Both entries are built with the name of the asked site, so only the one for `mode` is right.
 */
export const siteDefaults = (mode: SiteMode) => describeSites(siteName(mode))[mode]
