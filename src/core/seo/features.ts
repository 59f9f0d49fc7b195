/*
 * Holds the wording of the platform's feature pages and turns an entry into the title, description
 * and keywords of a head. The keys serve as slugs: the table of pages makes both a path and a slug
 * from each, so renaming one moves its page. The platform's name is added only when
 * `describeFeature` is called, which keeps the entries free of it.
 */
import { platformName } from '../site/platform-name.ts'

/** What the platform's pages about its features say of themselves, to readers and to search engines. */
export const FEATURE_HEADS = {
  timer: {
    title: 'Турнирный таймер',
    description:
      'Профессиональный таймер турнира: 3D-кольцо времени, гибкая структура блайндов и внешние экраны от FHD до 4K. Одни часы на все экраны клуба.',
    tags: ['3D Ring', 'Multi-Screen', 'FHD→4K', 'Brand Ticker', 'Particles', 'Realtime Sync'],
  },
  seating: {
    title: 'Система рассадки',
    description:
      'Рассаживает игроков по столам, выравнивает столы по ходу игры и помогает пересадить любого вручную. До 20 столов одновременно.',
    tags: ['Auto-Balance', 'One-Tap Moves', '20 Tables', 'Push Alerts', 'Rebalance'],
  },
  lobby: {
    title: 'Мобильное лобби',
    description:
      'Личный экран каждого игрока: стол, место, стек и текущие блайнды на телефоне. Ре-энтри и аддон запрашиваются одним касанием.',
    tags: ['Mobile-First', 'Realtime', 'Re-entry', 'Push', 'No Install'],
  },
  rating: {
    title: 'Рейтинг RPS',
    description:
      'Два рейтинга сразу: ELO внутри клуба и глобальный RPS. Общий лидерборд складывается из 10 лучших результатов каждого игрока за 12 месяцев.',
    tags: ['ELO', 'ZUV', 'Cross-Club', '12-Month Window', 'Auto-Calculate'],
  },
  miniapp: {
    title: 'Telegram Mini App & PWA',
    description:
      'Приложение для игроков без магазина приложений — веб-приложение и Telegram Mini App: запись на турниры, расписание, рейтинг, профиль и достижения.',
    tags: ['PWA', 'Telegram', '1-Click', 'Push', 'No Install', 'Offline'],
  },
  'external-screen': {
    title: 'Внешний экран для TV',
    description:
      '3D-кольцо, блайнды, призовой фонд, средний стек и бегущая строка на любом телевизоре. Разрешение FHD, 2K или 4K экран определяет сам.',
    tags: ['3D Ring', 'FHD→4K', 'Brand Ticker', 'Particles', 'Multi-Mode', 'Realtime Sync'],
  },
}

/**
 * Follows the keys, so a new entry is accepted as a slug without a change here.
 */
export type FeatureSlug = keyof typeof FEATURE_HEADS

/**
 * For `timer` the keywords begin «Турнирный таймер, покерный софт, 3D Ring, Multi-Screen»: the
 * bare title, one phrase common to all features, then the tags in their order.
 */
export const describeFeature = (slug: FeatureSlug) => {
  const { title, description, tags } = FEATURE_HEADS[slug]
  return {
    title: `${title} — ${platformName()}`,
    description,
    keywords: [title, 'покерный софт', ...tags].join(', '),
  }
}
