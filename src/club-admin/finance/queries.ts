/*
 * Reads a club's top spenders through a database function and keeps them as a live query.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Span } from './summary.ts'

/**
 * Without a span both bounds are left out of the call.
 */
const readTopSpenders = (clubId: string, span: Span | null) =>
  unwrap(
    backendClient.rpc('get_top_spenders', {
      p_clan_id: clubId,
      ...(span && { p_from: span.from.toISOString(), p_to: span.to.toISOString() }),
    }),
  )

export type TopSpender = Awaited<ReturnType<typeof readTopSpenders>>[number]

/** The players who paid the club most in a span, the first one first. */
export const useTopSpenders = (clubId: string, span: Span | null) =>
  useLiveQuery<TopSpender[]>({
    queryKey: ['club', clubId, 'top spenders', span],
    // The span is part of the key and is compared by its serialized dates, so new `Date` objects
    // for the same moments find the same cached answer. While another span loads, the previous
    // list stays visible.
    queryFn: () => readTopSpenders(clubId, span),
    placeholderData: keepPreviousData,
    follows: `club:${clubId}:tournaments`,
    gatherMs: 2000,
  })
