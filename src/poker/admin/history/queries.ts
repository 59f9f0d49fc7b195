import { keepPreviousData } from '@tanstack/react-query'
import dayjs from 'dayjs'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { GATHER_MS, PAGE } from '../queries.ts'

interface WantedHands {
  /** A hand's number, or words that name tournament, table or player. */
  sought: string
  /** As the device's calendar counts it; without one all days. */
  day: string | null
  /** From 1. */
  page: number
}

const readHands = ({ sought, day, page }: WantedHands) =>
  unwrap(
    backendClient.rpc('find_poker_hands', {
      p_sought: sought,
      ...(day && { p_since: dayjs(day).toISOString(), p_until: dayjs(day).add(1, 'day').toISOString() }),
      p_limit: PAGE,
      p_offset: (page - 1) * PAGE,
    }),
  )

export type FoundHand = Awaited<ReturnType<typeof readHands>>[number]

/** The newest first. Only the first page without a search is live; elsewhere rows would move while they are read. */
export const useFoundHands = (wanted: WantedHands) =>
  useLiveQuery({
    queryKey: ['poker hands', wanted],
    queryFn: () => readHands(wanted),
    placeholderData: keepPreviousData,
    follows: wanted.sought || wanted.day || wanted.page > 1 ? [] : 'online:hands',
    gatherMs: GATHER_MS,
  })
