import type { QueryKey } from '@tanstack/react-query'

/** What the server has read for a page that it sends, each by the key of the query that would ask for it. */
export type ServedAnswers = [key: QueryKey, data: unknown][]

/** The element that brings them. */
export const SERVED_ANSWERS = 'served-answers'
