import { PLATFORM_ADDRESS, PORTAL_ADDRESS } from '../site/settings.ts'
import type { SiteMode } from '../site/site-mode.ts'

interface SiteDefaults {
  brand: string
  address: string
  title: string
  description: string
  keywords: string
  /** What search engines are told when a page says nothing of its own. */
  structuredData(description: string): object
}

const CONTEXT = 'https://schema.org'
const RUSSIA = { '@type': 'Country', name: 'Россия' }

export const SITE_DEFAULTS: Record<SiteMode, SiteDefaults> = {
  aggregator: {
    brand: 'Кортаро',
    address: PORTAL_ADDRESS,
    title: 'Кортаро — агрегатор покерных клубов Москвы',
    description:
      'Кортаро — расписание турниров, рейтинг игроков и каталог покерных клубов Москвы. Результаты в реальном времени.',
    keywords:
      'покерные клубы москва, турниры покер москва, рейтинг покер игроков, расписание турниров покер, агрегатор покера',
    structuredData: (description) => ({
      '@context': CONTEXT,
      '@type': 'WebSite',
      name: 'Кортаро',
      alternateName: 'Kortaro',
      description,
      url: PORTAL_ADDRESS,
      inLanguage: 'ru',
      publisher: { '@type': 'Organization', name: 'Кортаро', url: PORTAL_ADDRESS },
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
    brand: 'Tavrello',
    address: PLATFORM_ADDRESS,
    title: 'Tavrello — система управления покерным клубом',
    description:
      'Tavrello — платформа для управления покерными клубами. Турниры, рейтинги, аналитика и Mini App.',
    keywords: 'покерная платформа, управление покерным клубом, турниры покер, рейтинг RPS, таврелло',
    structuredData: (description) => ({
      '@context': CONTEXT,
      '@type': 'SoftwareApplication',
      name: 'Tavrello',
      alternateName: 'Tavrello Platform',
      applicationCategory: 'BusinessApplication',
      description,
      url: PLATFORM_ADDRESS,
      operatingSystem: 'Web',
      offers: {
        '@type': 'Offer',
        name: 'Платформа управления покерным клубом',
        description: 'Таймеры, рейтинги, аналитика и Mini App для клубов',
      },
      publisher: { '@type': 'Organization', name: 'Tavrello', url: PLATFORM_ADDRESS },
      areaServed: RUSSIA,
    }),
  },
}
