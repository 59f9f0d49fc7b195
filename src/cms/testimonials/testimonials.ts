/*
 * Combines content rows with keys like testimonial_2_name into one testimonial per position. Rows
 * with other keys, inactive rows and position 0 are passed over.
 */
import type { CmsContentItem } from '../content.ts'

export interface Testimonial {
  /** The beginning of the keys of its texts. */
  id: string
  /** Its place in the list. */
  position: number
  name: string
  text: string
  image: string
  /** Stars, from 1 to 5. */
  rating: number
}

export const TESTIMONIALS_PAGE = 'testimonials'

export const MOST_STARS = 5

const idOf = (position: number) => `testimonial_${position}`

const isField = (name: string): name is 'name' | 'text' | 'image' => /^(name|text|image)$/.test(name)

const starsOf = (stored: CmsContentItem['meta_data']) => {
  const { rating } = (stored ?? {}) as { rating?: unknown }
  // Without a usable number, and for 0, the rating becomes 5; otherwise it is rounded and kept in
  // range: 3.4 gives 3, -3 gives 1, 99 gives 5.
  return Math.min(Math.max(Math.round(Number(rating)) || MOST_STARS, 1), MOST_STARS)
}

/** Players' words, each of them stored as three texts. */
export function readTestimonials(items: readonly CmsContentItem[]): Testimonial[] {
  const found = new Map<number, Testimonial>()
  for (const { content_key, content_value, meta_data, is_active } of items) {
    const [, number, field = ''] = /^testimonial_(\d+)_(\w+)$/.exec(content_key) ?? []
    const position = Number(number)
    // A key that doesn't match leaves number undefined, so position is NaN and falls out here.
    if (!position || !isField(field) || !is_active) continue
    const known = found.get(position) ?? { id: idOf(position), position, name: '', text: '', image: '' }
    // Fields not found stay empty strings; the rating comes from the row read last.
    found.set(position, { ...known, [field]: content_value ?? '', rating: starsOf(meta_data) })
  }
  return [...found.values()].sort((one, other) => one.position - other.position)
}
