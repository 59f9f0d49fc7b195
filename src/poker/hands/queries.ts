import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { HandHistoryItem } from './hand-record.ts'
import { withWinner } from './hand-results.ts'

const PAGE = 100

interface Wanted {
  p_player_id: string
  p_table_id?: string
  p_before?: string
  p_hand_id?: string
}

const readHands = async (wanted: Wanted) =>
  ((await unwrap(backendClient.rpc('get_poker_hands', wanted))) as unknown as HandHistoryItem[]).map(
    withWinner,
  )

/** A player's hands, at one table or at all, the newest first. Those played meanwhile come with the next reading. */
export const useHandHistory = (playerId: string, tableId?: string) =>
  useInfiniteQuery({
    queryKey: ['player', playerId, 'hands', tableId],
    queryFn: ({ pageParam }) =>
      readHands({ p_player_id: playerId, p_table_id: tableId, p_before: pageParam }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: (page) => (page.length < PAGE ? undefined : page.at(-1)?.id),
    select: ({ pages }) => pages.flat(),
  })

async function readHand(id: string, playerId?: string) {
  if (playerId) return (await readHands({ p_player_id: playerId, p_hand_id: id }))[0] ?? null
  const hand = (await unwrap(
    backendClient.rpc('get_poker_hand', { p_hand_id: id }),
  )) as unknown as HandHistoryItem | null
  return hand && withWinner(hand)
}

/**
 * One hand, read only where it isn't `known` already. Null where the player had no part in it; without a player it is
 * shown with all cards, to administrators.
 */
export const useHand = (playerId: string | undefined, id: string, known?: HandHistoryItem) =>
  useQuery({
    queryKey: ['player', playerId, 'hand', id],
    queryFn: () => readHand(id, playerId),
    enabled: id !== '',
    initialData: known,
    staleTime: Number.POSITIVE_INFINITY,
  })
