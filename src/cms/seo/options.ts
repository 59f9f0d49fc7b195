/** The pages that administrators word a head for. */
export const SEO_PAGE_OPTIONS = [
  { value: 'home', label: 'Главная страница', path: '/' },
  { value: 'portal', label: 'Главная страница портала', path: '/' },
  { value: 'about', label: 'О нас', path: '/about' },
  { value: 'tournaments', label: 'Турниры', path: '/tournaments' },
  { value: 'rating', label: 'Рейтинг', path: '/rating' },
  { value: 'gallery', label: 'Галерея', path: '/gallery' },
  { value: 'blog', label: 'Блог', path: '/blog' },
] as const

export const ROBOTS_OPTIONS = [
  { value: 'index, follow', label: 'Индексировать, следовать ссылкам' },
  { value: 'index, nofollow', label: 'Индексировать, не следовать ссылкам' },
  { value: 'noindex, follow', label: 'Не индексировать, следовать ссылкам' },
  { value: 'noindex, nofollow', label: 'Не индексировать, не следовать ссылкам' },
] as const

/** What the tools begin with; the administrator puts his own in their place. */
export const FIRST_KEYWORDS = 'покер клуб москва, турниры по покеру, покерный клуб премиум'
export const SAMPLE_COMPETITORS = 'poker-club.example, card-room.example, river-club.example'
