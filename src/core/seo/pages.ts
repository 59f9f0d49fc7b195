/*
 * Builds the table of public pages and finds a row in it by path or by slug. Rows with fixed
 * wording stand beside those made from the feature table, and the names of platform and portal are
 * put into the texts on each call. `nameSitePage` looks a row up by path to decide whether search
 * engines may have an address; `writeSiteHead` looks one up by slug for what the page doesn't say
 * itself. Neither path nor slug is enough without the site it is asked for.
 */
import { platformName, portalName } from '../site/platform-name.ts'
import { PORTAL_ADDRESS } from '../site/settings.ts'
import type { SiteMode } from '../site/site-mode.ts'
import { describeFeature, FEATURE_HEADS, type FeatureSlug } from './features.ts'

/** What a public page says of itself until administrators word it. */
export interface SitePage {
  /**
   * Compared exactly, so it stands here without a query or a closing slash: `nameSitePage` turns
   * `/clans/` into `/clans` before it looks.
   */
  path: string
  /** Its name among the stored heads and texts. */
  slug: string
  /**
   * Two rows may share a path if their sites differ: `/` is `home` on the platform and `portal` on
   * the portal.
   */
  sites: readonly SiteMode[]
  /**
   * A text left out here falls through to the site's general one in `composePageHead`.
   * `/tournaments` lists no keywords, so it gets the portal's, unless administrators or the page
   * give some.
   */
  title?: string
  description?: string
  keywords?: string
  /** The largest picture of its first screen. */
  hero?: string
  /** What the address calls that which lies open over it and is a page of its own. */
  parameter?: string
  /** What search engines learn in place of what the site tells of itself. */
  structuredData?: object
}

/**
 * Without `as const` these would widen to `string[]` and no longer fit `sites`.
 */
const PORTAL = ['aggregator'] as const
const PLATFORM = ['platform'] as const
const BOTH = ['platform', 'aggregator'] as const

/**
 * Joins the two entries of the portal's graph: the website names its publisher by this id instead
 * of describing the organization again, so both must use the same string.
 */
const ORGANIZATION = `${PORTAL_ADDRESS}/#organization`

/** Every page that search engines may list: its head, the server's and the sitemap's source are these rows. */
export const listSitePages = (platform = platformName(), portal = portalName()): readonly SitePage[] => [
  {
    path: '/',
    slug: 'home',
    sites: PLATFORM,
    title: `${platform} Platform — Комплексное ПО для покерных клубов с рейтинговой системой`,
    description:
      'Профессиональная платформа для управления покерным клубом. Турнирный таймер, рассадка, рейтинг RPS, push-уведомления, Telegram Mini App и аналитика.',
    keywords:
      'покерный софт, ПО для покерного клуба, турнирный таймер покер, рейтинг RPS, покерная платформа',
    hero: '/assets/marketing/hero-bg-premium.webp',
  },
  ...(Object.keys(FEATURE_HEADS) as FeatureSlug[]).map((slug) => ({
    path: `/features/${slug}`,
    slug: `features-${slug}`,
    sites: PLATFORM,
    ...describeFeature(slug),
  })),
  {
    path: '/',
    slug: 'portal',
    sites: PORTAL,
    title: `${portal} — Агрегатор покера`,
    description:
      'Все покерные клубы и турниры на одной площадке. Расписание, рейтинги игроков, каталог клубов.',
    keywords: 'покер, покерные клубы, расписание турниров, рейтинг покер, агрегатор покера',
    structuredData: {
      '@context': 'https://schema.org',
      '@graph': [
        {
          '@type': 'Organization',
          '@id': ORGANIZATION,
          name: portal,
          url: PORTAL_ADDRESS,
          description: 'Агрегатор покера — клубы, турниры, рейтинги',
        },
        {
          '@type': 'WebSite',
          '@id': `${PORTAL_ADDRESS}/#website`,
          url: PORTAL_ADDRESS,
          name: portal,
          publisher: { '@id': ORGANIZATION },
          inLanguage: 'ru-RU',
        },
      ],
    },
  },
  {
    path: '/tournaments',
    slug: 'tournaments',
    sites: PORTAL,
    title: `Покерные турниры Москвы — ${portal}`,
    description:
      'Расписание покерных турниров Москвы. Все форматы: Freezeout, Re-entry, Knockout. Регистрация онлайн.',
  },
  {
    path: '/rating',
    slug: 'rating',
    sites: PORTAL,
    title: `Рейтинг покерных игроков Москвы — ${portal}`,
    description: 'Рейтинг покерных игроков по системе RPS. Лидеры, ранги и статистика клубов Москвы.',
  },
  {
    path: '/cross-rating',
    slug: 'cross-rating',
    sites: PORTAL,
    title: `Кросс-клубный рейтинг покера — ${portal}`,
    description: 'Единый рейтинг игроков по всем покерным клубам Москвы. Сравнение, тренды и фильтрация.',
  },
  {
    path: '/clans',
    slug: 'clans',
    sites: PORTAL,
    title: `Покерные клубы Москвы — ${portal}`,
    description: 'Каталог покерных клубов Москвы. Расписание турниров, рейтинги и контакты клубов.',
  },
  {
    path: '/calendar',
    slug: 'calendar',
    sites: PORTAL,
    title: `Расписание покерных турниров Москвы — ${portal}`,
    description: 'Афиша покерных турниров Москвы. Расписание, бай-ины и онлайн-регистрация по клубам.',
  },
  {
    path: '/map',
    slug: 'map',
    sites: PORTAL,
    title: `Карта покерных клубов Москвы — ${portal}`,
    description: 'Интерактивная карта покерных клубов Москвы. Найдите ближайший клуб с турнирами.',
  },
  {
    path: '/about',
    slug: 'about',
    sites: PORTAL,
    title: `О платформе ${platform} — агрегатор покерных клубов`,
    description: `${platform} объединяет покерные клубы: турнирный директор, рейтинговая система RPS и аналитика по всем клубам.`,
    keywords:
      'покер платформа, покерный агрегатор, управление покерным клубом, турнирный директор, рейтинг покер',
  },
  {
    path: '/blog',
    slug: 'blog',
    parameter: 'post',
    sites: PORTAL,
    title: `Блог о покере — ${portal}`,
    description: 'Стратегии, разборы раздач и новости турнирного покера от игроков московских клубов.',
  },
  {
    path: '/gallery',
    slug: 'gallery',
    sites: PORTAL,
    title: `Фотографии покерных клубов — ${portal}`,
    description: 'Турнирные столы, залы и вечера покерных клубов Москвы на фотографиях.',
  },
  {
    path: '/terms',
    slug: 'terms',
    sites: BOTH,
    title: `Договор оферты | ${platform}`,
    description: 'Публичный договор-оферта на оказание услуг по организации досуга в покерном клубе',
    keywords: 'договор оферты, покер клуб, условия обслуживания',
  },
  {
    path: '/privacy',
    slug: 'privacy',
    sites: BOTH,
    title: `Политика конфиденциальности | ${platform}`,
    description:
      'Политика конфиденциальности покерного клуба. Порядок обработки и защиты персональных данных пользователей.',
    keywords: 'политика конфиденциальности, защита данных, персональные данные, покер',
  },
]

/**
 * The first row that fits wins, so within one site a path or a slug must not occur twice. Asked
 * for `/` on the `aggregator`, it passes over `home`, whose sites hold only `platform`, and gives
 * `portal`; `/terms` is found on both. Without a match it gives undefined: `nameSitePage` then
 * keeps the address from search engines unless it is a player's, and `writeSiteHead` goes on with
 * the page's own texts. The table is built anew for every search, so a row is not the same object
 * from one call to the next.
 */
export const findSitePage = (mode: SiteMode, field: 'path' | 'slug', value: string) =>
  listSitePages().find((page) => page[field] === value && page.sites.includes(mode))
