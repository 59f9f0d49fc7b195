/*
 * Holds the categories a picture can have and builds five sample records from short tuples.
 */
import { portalName } from '@/core/site/platform-name.ts'

/**
 * `as const` keeps the values as literal types and the list read-only, so the select in
 * `PictureForm` is given a copy. Each `value` is what the record stores, so renaming one cuts
 * existing pictures off from their label; changing a `label` is harmless to them.
 */
export const GALLERY_CATEGORIES = [
  { value: 'general', label: 'Общие' },
  { value: 'tournament', label: 'Турниры' },
  { value: 'vip', label: 'VIP' },
  { value: 'lounge', label: 'Лаунж' },
  { value: 'events', label: 'События' },
] as const

/** What an empty gallery shows, and what its editor can begin with. */
export const SAMPLE_GALLERY_ITEMS = (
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
  alt_text: index ? title : `${title} ${portalName()}`,
  image_url: `/demo/${file}.jpg`,
  display_order: index + 1,
}))
