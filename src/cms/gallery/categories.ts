import type { TablesInsert } from '@/core/backend/database.types.ts'

export const GALLERY_CATEGORIES = [
  { value: 'general', label: 'Общие' },
  { value: 'tournament', label: 'Турниры' },
  { value: 'vip', label: 'VIP' },
  { value: 'lounge', label: 'Лаунж' },
  { value: 'events', label: 'События' },
] as const

/** To begin with, where the gallery is empty. */
export const SAMPLE_GALLERY_ITEMS: TablesInsert<'cms_gallery'>[] = (
  [
    ['hall', 'Главный покерный зал', 'Просторный зал с профессиональными столами', 'tournament', true],
    ['final-table', 'Турнирный стол', 'Профессиональный турнирный стол', 'tournament', false],
    ['vip', 'VIP зона', 'Эксклюзивная VIP зона для привилегированных игроков', 'vip', true],
    ['lounge', 'Зона отдыха', 'Комфортная зона отдыха', 'lounge', false],
    ['trophy', 'Церемония награждения', 'Торжественная церемония награждения победителей', 'events', false],
  ] as const
).map(([file, title, description, category, is_featured], index) => ({
  title,
  description,
  category,
  is_featured,
  alt_text: title,
  image_url: `/demo/${file}.jpg`,
  display_order: index + 1,
}))
