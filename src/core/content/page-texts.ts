import { plainText } from '@/ui/text/plain-text.ts'

export interface StoredText {
  content_key: string
  content_value: string | null
  content_type: string
}

/** What is asked for, by pages and by the server that brings their texts along. */
export const TEXT_COLUMNS = 'content_key, content_value, content_type'

/** By key. Pages have a form of their own, so of HTML the words stand there. */
export const readTexts = (rows: readonly StoredText[]): Record<string, string> =>
  Object.fromEntries(
    rows.map(({ content_key, content_value, content_type }) => [
      content_key,
      content_type === 'html' ? plainText(content_value ?? '') : (content_value ?? ''),
    ]),
  )
