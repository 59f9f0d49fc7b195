/** Content that goes through stages, as the sample screen shows it. */
export const STATUSES = {
  draft: { label: 'Черновик', color: 'gray' },
  review: { label: 'На рассмотрении', color: 'accent' },
  approved: { label: 'Утверждено', color: 'live' },
  published: { label: 'Опубликовано', color: 'live' },
  scheduled: { label: 'Запланировано', color: 'warning' },
  archived: { label: 'Архив', color: 'danger' },
}

export const CATEGORIES = ['blog', 'news', 'pages', 'tournaments', 'announcements', 'guides']

interface ContentVersion {
  version: number
  title: string
  content: string
  summary: string
  at: number
}

export interface ContentSample {
  id: string
  title: string
  content: string
  /**
   * Bound to the keys of `STATUSES`: a new stage has to be added there before an item can have it.
   */
  status: keyof typeof STATUSES
  category: string
  tags: readonly string[]
  seo?: { title?: string; description?: string; image?: string }
  updatedAt: number
  scheduledAt?: number
  /**
   * The highest version number given out so far. The next version is counted from it, so it must
   * not fall below a number already in `versions`, or two versions would share one and only the
   * earlier could be found again.
   */
  current: number
  /**
   * Oldest first, since new ones are added at the end. It may be empty although `current` is 1, as
   * in the second sample.
   */
  versions: readonly ContentVersion[]
}

const HOUR_MS = 3_600_000

/**
 * Times are reckoned from the `now` that the caller gives, so the samples look recent whenever
 * they are made, and the scheduled one always lies 24 hours ahead of it.
 */
export function sampleContent(now: number): ContentSample[] {
  const title = 'Главная страница'
  // `hours` counts back from `now`: 72 puts the version three days ago. The versions made here
  // share the page's title.
  const version = (number: number, content: string, summary: string, hours: number) => ({
    version: number,
    title,
    content,
    summary,
    at: now - hours * HOUR_MS,
  })
  return [
    {
      id: 'homepage',
      title,
      content: 'Добро пожаловать на наш покерный сайт...',
      status: 'published',
      category: 'pages',
      tags: ['main', 'welcome'],
      seo: {
        title: 'Покерный клуб - Главная',
        description: 'Добро пожаловать в наш покерный клуб',
        image: '/assets/poker-hero.jpg',
      },
      updatedAt: now - HOUR_MS,
      current: 3,
      versions: [
        version(1, 'Первая версия контента...', 'Первоначальная версия', 72),
        version(2, 'Обновленная версия...', 'Добавлены новые секции', 48),
        version(3, 'Текущая версия контента...', 'Обновлен дизайн и текст', 1),
      ],
    },
    {
      id: 'tournament-announcement',
      title: 'Анонс турнира',
      content: 'Новый турнир уже скоро...',
      status: 'scheduled',
      category: 'tournaments',
      tags: ['tournament', 'announcement'],
      seo: { title: 'Анонс нового турнира' },
      updatedAt: now - HOUR_MS / 2,
      scheduledAt: now + 24 * HOUR_MS,
      current: 1,
      versions: [],
    },
  ]
}

/** Keeps the present text as the next version. */
export const withNewVersion = (item: ContentSample, summary: string, now: number): ContentSample => {
  // Counted from `current` and not from the length of the list: the second sample, with no
  // versions and `current` at 1, gets number 2.
  const version = item.current + 1
  const kept = { version, title: item.title, content: item.content, summary, at: now }
  return { ...item, current: version, versions: [...item.versions, kept] }
}

/** An earlier text comes back as a draft; the count of versions stays. */
export const withRestored = (item: ContentSample, number: number, now: number): ContentSample => {
  // A number that is not in the list gives back the very same object, so nothing changes.
  // Otherwise only title, text, status and time are replaced in a copy. After version 1 is
  // restored while `current` is 3, the next version kept is still 4.
  const version = item.versions.find(({ version }) => version === number)
  if (!version) return item
  return { ...item, title: version.title, content: version.content, status: 'draft', updatedAt: now }
}

export const AUTOMATION_RULES = ['Автопубликация блога', 'Уведомление о новых турнирах']
