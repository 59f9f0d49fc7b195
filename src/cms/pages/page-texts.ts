import { type CmsContentItem, type SavedText, visibleTexts } from '../content.ts'

export interface PageField {
  key: string
  label: string
  /** A line of text, if nothing else is said. */
  kind?: 'picture' | 'icon'
  /** Makes the field so many lines high. */
  rows?: number
  placeholder?: string
  /** The page's own text, which is shown and stored until somebody writes another. Also the placeholder. */
  value?: string
  /** Where chosen pictures go. */
  folder?: string
}

export interface PageSection {
  title: string
  /** Fields in a list of their own stand side by side. */
  fields: readonly (PageField | readonly PageField[])[]
}

/** A page whose texts are edited together. */
export interface EditedPage {
  slug: string
  tabs: readonly { id: string; label: string; sections: readonly PageSection[] }[]
  /** Texts without a field that are stored with the others. */
  others?: Readonly<Record<string, string>>
}

const fieldsOf = ({ tabs }: EditedPage) =>
  tabs.flatMap(({ sections }) => sections.flatMap(({ fields }) => fields.flat()))

/** What a page says before anybody has written for it. */
const ownTexts = (page: EditedPage): Record<string, string> => ({
  ...Object.fromEntries(
    fieldsOf(page).flatMap(({ key, value }) => (value === undefined ? [] : [[key, value]])),
  ),
  ...page.others,
})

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
