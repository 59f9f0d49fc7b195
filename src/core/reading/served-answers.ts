import type { QueryClient, QueryKey } from '@tanstack/react-query'

/** What the server has read for a page that it sends, each by the key of the query that would ask for it. */
export type ServedAnswers = [key: QueryKey, data: unknown][]

/** The element that brings them. */
export const SERVED_ANSWERS = 'served-answers'

/** The first screen is drawn with them at once. The server keeps them a while, so each is asked for anew after that. */
export function takeServedAnswers(queries: QueryClient) {
  const answers: ServedAnswers = JSON.parse(document.getElementById(SERVED_ANSWERS)?.textContent ?? '[]')
  for (const [key, data] of answers) queries.setQueryData(key, data, { updatedAt: 0 })
}
