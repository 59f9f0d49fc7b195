/*
 * Checks how stored rows, typed changes and a page's samples combine, on the way to storage and on
 * the way to the editor. The table counts what `textsToSave` returns as written and as samples;
 * the last test looks at the merged texts of `textsOf`.
 */
import { expect, it } from 'vitest'
import type { CmsContentItem } from '../content.ts'
import { ABOUT_PAGE } from './about-page.ts'
import type { EditedPage } from './edited-page.ts'
import { HOME_PAGE } from './home-page.ts'
import { textsOf, textsToSave } from './page-texts.ts'

const row = (content_key: string, more: Partial<CmsContentItem> = {}) =>
  ({ content_key, content_value: 'Своё', is_active: true, is_sample: false, ...more }) as CmsContentItem

// The last two columns are the expected numbers of written texts and of samples. Of the home
// page's 30 samples, one typed text leaves 29, and a written row with a hidden one leaves 28. A
// stored sample that is active doesn't count as known, so all 30 are stored again.
it.each<[string, EditedPage, CmsContentItem[], Record<string, string>, number, number]>([
  ['samples that the front page begins with', HOME_PAGE, [], {}, 0, 30],
  ['no sample in place of what is typed', HOME_PAGE, [], { hero_cta_text: 'Записаться на турнир' }, 1, 29],
  [
    'none of them anew, nor one that is hidden',
    HOME_PAGE,
    [row('hero_title'), row('hero_badge', { is_active: false })],
    {},
    0,
    28,
  ],
  [
    'a sample anew, for it may read otherwise now',
    HOME_PAGE,
    [row('hero_title', { is_sample: true })],
    {},
    0,
    30,
  ],
  ['nothing that nobody has typed', ABOUT_PAGE, [], {}, 0, 0],
  ['an emptied text', ABOUT_PAGE, [row('hero_title'), row('extra')], { hero_title: '' }, 1, 0],
])('stores %s', (_, page, items, changes, written, samples) => {
  const saved = textsToSave(page, items, changes)
  expect([
    saved.filter(({ is_sample }) => !is_sample).length,
    saved.filter(({ is_sample }) => is_sample).length,
  ]).toEqual([written, samples])
})

it('gives editors what was written, and samples to begin with', () => {
  const texts = textsOf(HOME_PAGE, [
    row('hero_title'),
    row('hero_cta_text', { is_sample: true }),
    row('extra'),
  ])
  // The stored sample row reads «Своё» too, yet the page's current sample has to win over it.
  expect(texts).toMatchObject({
    hero_title: 'Своё',
    hero_cta_text: 'Записаться на турнир',
    contact_phone: '',
    extra: 'Своё',
  })
})
