import type { Operator } from './operator.ts'

/** With a term or a few words that stand out before the text. */
export type Point = string | readonly [term: string, text: string]

interface Clause {
  /** Written out, not counted, since other clauses refer to it. */
  number?: string
  text?: string
  points?: readonly Point[]
}

export interface LegalDocument {
  heading: string
  /** What it covers. */
  subject: string
  place?: string
  date?: string
  preamble?: string
  sections: readonly { title: string; clauses: readonly Clause[] }[]
  /** Above the operator's details, where no section names them. */
  detailsTitle?: string
  details: readonly (readonly [label: string, detail: keyof Operator])[]
}
