import type { CmsContentItem, SavedText } from '../content.ts'

export interface PageField {
  key: string
  label: string
  /** A line of text, if nothing else is said. */
  kind?: 'picture' | 'icon'
  /** Makes the field so many lines high. */
  rows?: number
  placeholder?: string
  /** Stands there until another text is stored, and as its placeholder. */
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

/** Every text of the page by its key: the stored one, otherwise the page's own. */
export function textsOf(page: EditedPage, items: readonly CmsContentItem[]): Record<string, string> {
  const stored = items.filter(({ is_active }) => is_active)
  return {
    ...Object.fromEntries(fieldsOf(page).map(({ key, value = '' }) => [key, value])),
    ...page.others,
    ...Object.fromEntries(stored.map(({ content_key, content_value }) => [content_key, content_value ?? ''])),
  }
}

/** What has to be stored: what was changed, and the page's own texts that no row holds yet. */
export function textsToSave(
  items: readonly CmsContentItem[],
  changes: Readonly<Record<string, string | undefined>>,
  values: Readonly<Record<string, string>>,
): SavedText[] {
  const stored = new Set(items.filter(({ is_active }) => is_active).map(({ content_key }) => content_key))
  return Object.entries(values)
    .filter(([key, text]) => key in changes || (text && !stored.has(key)))
    .map(([content_key, content_value]) => ({ content_key, content_value }))
}
