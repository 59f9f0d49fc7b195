export interface PageField {
  key: string
  label: string
  /** A line of text, if nothing else is said. */
  kind?: 'picture' | 'icon'
  /** Makes the field so many lines high. */
  rows?: number
  /** In place of the sample. */
  placeholder?: string
  /** Shows an editor what could stand there, and is stored for him to begin with. */
  sample?: string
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
  /** Samples of texts that have no field. */
  others?: Readonly<Record<string, string>>
}

export const fieldsOf = ({ tabs }: EditedPage) =>
  tabs.flatMap(({ sections }) => sections.flatMap(({ fields }) => fields.flat()))

export const samplesOf = (page: EditedPage): Record<string, string> => ({
  ...Object.fromEntries(
    fieldsOf(page).flatMap(({ key, sample }) => (sample === undefined ? [] : [[key, sample]])),
  ),
  ...page.others,
})
