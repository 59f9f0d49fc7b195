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

/** By which a page's stored texts are asked for. The server sends them along with the page. */
export const textsKey = (slug: string) => ['cms-content', slug]

export const fieldsOf = ({ tabs }: EditedPage) =>
  tabs.flatMap(({ sections }) => sections.flatMap(({ fields }) => fields.flat()))

/** What its form begins with, before anybody has written for the page. */
export const ownTexts = (page: EditedPage): Record<string, string> => ({
  ...Object.fromEntries(
    fieldsOf(page).flatMap(({ key, value }) => (value === undefined ? [] : [[key, value]])),
  ),
  ...page.others,
})
