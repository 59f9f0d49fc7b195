/*
 * Checks how stored content rows become testimonials: which are taken, in what order and with how
 * many stars.
 */
import { expect, it } from 'vitest'
import type { CmsContentItem } from '../content.ts'
import { readTestimonials } from './testimonials.ts'

/**
 * Builds the three rows of one testimonial, all with the same rating in meta_data.
 */
const rowsOf = (position: number, rating: number, is_active = true) =>
  Object.entries({ name: `Игрок ${position}`, text: 'Хорошо', image: '' }).map(
    ([field, content_value]) =>
      ({
        content_key: `testimonial_${position}_${field}`,
        content_value,
        meta_data: { rating },
        is_active,
      }) as unknown as CmsContentItem,
  )

it('reads what is stored in the order of positions, with one to five stars', () => {
  const other = { content_key: 'title', content_value: 'Отзывы', is_active: true } as CmsContentItem
  const testimonials = readTestimonials([
    other,
    ...rowsOf(10, 3),
    ...rowsOf(2, 0),
    ...rowsOf(4, 99),
    ...rowsOf(12, 5, false),
  ])
  // Stars of 0 and 99 both become 5. Position 10 follows 4, as numbers and not as text would sort,
  // and the inactive 12 is missing.
  expect(testimonials.map(({ position, name, rating }) => [position, name, rating])).toEqual([
    [2, 'Игрок 2', 5],
    [4, 'Игрок 4', 5],
    [10, 'Игрок 10', 3],
  ])
})
