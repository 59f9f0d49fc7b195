export interface PageField<Key extends string = string> {
  key: Key
  label: string
  /** A line of text, if nothing else is said. */
  kind?: 'picture' | 'icon'
  /** Makes the field so many lines high. */
  rows?: number
  /** In place of the sample. */
  placeholder?: string
  /** Stands in the field for an editor to begin with; no page shows it before he has made it his own. */
  sample?: string
  /** Where chosen pictures go. */
  folder?: string
}

export interface PageSection<Key extends string = string> {
  title: string
  /** Fields in a list of their own stand side by side. */
  fields: readonly (PageField<Key> | readonly PageField<Key>[])[]
}

/** A page whose texts are edited together. */
export interface EditedPage<Key extends string = string> {
  slug: string
  tabs: readonly { id: string; label: string; sections: readonly PageSection<Key>[] }[]
  /** Texts that have no field. */
  others?: readonly Pick<PageField<Key>, 'key' | 'sample'>[]
  /** What visitors read there, when so much is written. */
  shownText?(written: Readonly<Record<string, string>>, key: Key): string | undefined
}

export const fieldsOf = ({ tabs }: EditedPage) =>
  tabs.flatMap(({ sections }) => sections.flatMap(({ fields }) => fields.flat()))

/** Those without a field, too. */
export const textsOf = (page: EditedPage) => [...fieldsOf(page), ...(page.others ?? [])]

export const samplesOf = (page: EditedPage): Record<string, string> =>
  Object.fromEntries(
    textsOf(page).flatMap(({ key, sample }) => (sample === undefined ? [] : [[key, sample]])),
  )
