import type { CmsContentItem, SavedText } from '../content.ts'
import { visibleTexts } from '../content.ts'
import { type EditedPage, fieldsOf, samplesOf } from './edited-page.ts'

/** What editors have written for the page, by key. */
export const writtenTexts = (items: readonly CmsContentItem[]): Record<string, string> =>
  Object.fromEntries(
    Object.entries(visibleTexts(items.filter(({ is_sample }) => !is_sample))).filter(([, text]) =>
      text.trim(),
    ),
  )

/** What stands in the fields: that, and samples to begin with. */
export const textsOf = (page: EditedPage, items: readonly CmsContentItem[]): Record<string, string> => ({
  ...Object.fromEntries(fieldsOf(page).map(({ key, sample = '' }) => [key, sample])),
  ...visibleTexts(items.filter(({ is_sample }) => !is_sample)),
})

/** What has to be stored: what was written, and today's samples for what nobody has written, nor hidden. */
export function textsToSave(
  page: EditedPage,
  items: readonly CmsContentItem[],
  changes: Readonly<Record<string, string | undefined>>,
): SavedText[] {
  const kept = items.filter(({ is_sample, is_active }) => !is_sample || !is_active)
  const known = new Set([...Object.keys(changes), ...kept.map(({ content_key }) => content_key)])
  return [
    ...Object.entries(changes).map(([content_key, text = '']) => ({ content_key, content_value: text })),
    ...Object.entries(samplesOf(page))
      .filter(([key]) => !known.has(key))
      .map(([content_key, content_value]) => ({ content_key, content_value, is_sample: true })),
  ]
}
