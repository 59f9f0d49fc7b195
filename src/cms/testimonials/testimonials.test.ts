import { expect, it } from 'vitest'
import type { CmsContentItem } from '../content.ts'
import { nextPosition, readTestimonials, textsOfTestimonial } from './testimonials.ts'

const rowsOf = (position: number, rating: number, is_active = true) =>
  textsOfTestimonial(position, { name: `Игрок ${position}`, text: 'Хорошо', image: '', rating }).map(
    (text) => ({ ...text, is_active }) as CmsContentItem,
  )

it('reads what it has stored, in the order of positions, and gives the next one a new place', () => {
  const other = { content_key: 'title', content_value: 'Отзывы', is_active: true } as CmsContentItem
  const testimonials = readTestimonials([
    other,
    ...rowsOf(10, 3),
    ...rowsOf(2, 0),
    ...rowsOf(4, 99),
    ...rowsOf(12, 5, false),
  ])
  expect(testimonials.map(({ position, name, rating }) => [position, name, rating])).toEqual([
    [2, 'Игрок 2', 5],
    [4, 'Игрок 4', 5],
    [10, 'Игрок 10', 3],
  ])
  expect(nextPosition(testimonials)).toBe(11)
  expect(nextPosition([])).toBe(1)
})
