import type { GalleryItem } from '@/core/site/gallery.ts'

export const CATEGORIES = [
  { value: 'all', label: 'Все фото' },
  { value: 'tournament', label: 'Турниры' },
  { value: 'vip', label: 'VIP' },
  { value: 'lounge', label: 'Лаунж' },
  { value: 'events', label: 'События' },
  { value: 'general', label: 'Общие' },
] as const

type ShownItem = Omit<GalleryItem, 'created_at'>

/** Until the platform's editors have put up their own. */
export const BUILT_IN: readonly ShownItem[] = [
  {
    id: '1',
    title: 'Главный покерный зал',
    description: 'Просторный зал с профессиональными столами',
    alt_text: 'Главный покерный зал',
    category: 'tournament',
    is_featured: true,
    url: '/demo/hall.jpg',
  },
  {
    id: '2',
    title: 'Турнирный стол',
    description: 'Профессиональный турнирный стол',
    alt_text: 'Турнирный стол',
    category: 'tournament',
    is_featured: false,
    url: '/demo/final-table.jpg',
  },
  {
    id: '3',
    title: 'VIP зона',
    description: 'Эксклюзивная VIP зона для привилегированных игроков',
    alt_text: 'VIP зона',
    category: 'vip',
    is_featured: true,
    url: '/demo/vip.jpg',
  },
  {
    id: '4',
    title: 'Зона отдыха',
    description: 'Комфортная зона отдыха',
    alt_text: 'Зона отдыха',
    category: 'lounge',
    is_featured: false,
    url: '/demo/lounge.jpg',
  },
  {
    id: '5',
    title: 'Церемония награждения',
    description: 'Торжественная церемония награждения победителей',
    alt_text: 'Церемония награждения',
    category: 'events',
    is_featured: false,
    url: '/demo/trophy.jpg',
  },
]
