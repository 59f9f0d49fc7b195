import type { OwnOnlineEntry } from '../queries.ts'

/** What this device has told a player of one of his tournaments, or has seen him know. */
export interface Known {
  table: string | null
  /** When he was last called back to it. */
  calledBackAt?: string | null
  isOut: boolean
  hasTicket?: boolean
}

export type News = 'begun' | 'moved' | 'resumed' | 'out' | 'ticket'

interface Entry extends Pick<OwnOnlineEntry, 'status' | 'table_id' | 'called_back_at' | 'is_there'> {
  /** It has won him a ticket that waits to be used. Some are given only when the others have played on to the end. */
  hasTicket: boolean
}

/** What a player has to be told who waits elsewhere, and what he knows then. `shownTable` is open in this window. */
export function findNews(
  { status, table_id: table, called_back_at: calledBackAt, is_there, ...entry }: Entry,
  known: Known | undefined,
  shownTable?: string,
): { news: News | null; next: Known } {
  const isOut = status === 'eliminated'
  // On a slow line the ticket comes before his place.
  const hasTicket = isOut && entry.hasTicket
  const next = {
    table: table ?? known?.table ?? null,
    calledBackAt,
    isOut,
    hasTicket: hasTicket || known?.hasTicket,
  }
  const isShown = shownTable !== undefined && [table, known?.table].includes(shownTable)
  if (is_there || isShown) return { news: null, next }
  if (hasTicket && !known?.hasTicket) return { news: 'ticket', next }
  // What was over before this device knew of it is no news.
  if (isOut) return { news: known && !known.isOut ? 'out' : null, next }
  if (!table) return { news: null, next }
  if (known?.table === table)
    return { news: calledBackAt && known.calledBackAt !== calledBackAt ? 'resumed' : null, next }
  return { news: known?.table ? 'moved' : 'begun', next }
}
