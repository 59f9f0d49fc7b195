import { expect, it } from 'vitest'
import type { EditedPage } from '@/core/site/edited-page.ts'
import { HOME_PAGE } from '@/marketing/landing/edited-page.ts'
import type { CmsContentItem } from '../content.ts'
import { ABOUT_PAGE } from './about-page.ts'
import { textsOf, textsToSave } from './page-texts.ts'

const row = (content_key: string, is_active = true) =>
  ({ content_key, content_value: 'Своё', is_active }) as CmsContentItem

it.each<[string, EditedPage, CmsContentItem[], Record<string, string>, number]>([
  ['the texts that the front page begins with', HOME_PAGE, [], {}, 30],
  [
    'none of them anew, nor one that is hidden',
    HOME_PAGE,
    [row('hero_title'), row('hero_badge', false)],
    {},
    28,
  ],
  ['nothing that nobody has typed', ABOUT_PAGE, [], {}, 0],
  ['an emptied text', ABOUT_PAGE, [row('hero_title'), row('extra')], { hero_title: '' }, 1],
])('stores %s', (_, page, items, changes, count) => {
  const values = { ...textsOf(page, items), ...changes }
  expect(textsToSave(page, items, changes, values)).toHaveLength(count)
})
