import { type EditedPage, fieldsOf, ownTexts } from '@/core/site/edited-page.ts'
import { type CmsContentItem, type SavedText, visibleTexts } from '../content.ts'

/** Every text of the page by its key: the stored one, otherwise the page's own. */
export const textsOf = (page: EditedPage, items: readonly CmsContentItem[]): Record<string, string> => ({
  ...Object.fromEntries(fieldsOf(page).map(({ key }) => [key, ''])),
  ...ownTexts(page),
  ...visibleTexts(items),
})

/** What has to be stored: what was changed, and the page's own texts that no row holds yet, not even a hidden one. */
export function textsToSave(
  page: EditedPage,
  items: readonly CmsContentItem[],
  changes: Readonly<Record<string, string | undefined>>,
  values: Readonly<Record<string, string>>,
): SavedText[] {
  const own = ownTexts(page)
  const stored = new Set(items.map(({ content_key }) => content_key))
  return Object.entries(values)
    .filter(([key]) => key in changes || (key in own && !stored.has(key)))
    .map(([content_key, content_value]) => ({ content_key, content_value }))
}
