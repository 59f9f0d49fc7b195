import { keepPreviousData } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Subject } from '@/core/reading/live-changes.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { GATHER_MS, PAGE } from './queries.ts'

export const PLAYERS = ['poker players']

interface WantedPlayers {
  /** Words of the name, or of the name in Telegram. */
  sought?: string
  order?: 'name' | 'diamonds' | 'credits' | 'hands_played'
  /** From 1. */
  page?: number
}

const readPlayers = ({ sought, order, page = 1 }: WantedPlayers) =>
  unwrap(
    backendClient.rpc('find_poker_players', {
      p_sought: sought,
      p_order: order,
      p_limit: PAGE,
      p_offset: (page - 1) * PAGE,
    }),
  )

/** Somebody with his diamonds and play credits. */
export type PokerPlayer = Awaited<ReturnType<typeof readPlayers>>[number]

export const playersKey = (wanted: WantedPlayers) => [...PLAYERS, wanted]

/** People, a page at a time; each row knows how many are `found` in all. */
export const usePokerPlayers = (wanted: WantedPlayers, follows: Subject | readonly Subject[] = []) =>
  useLiveQuery({
    queryKey: playersKey(wanted),
    queryFn: () => readPlayers(wanted),
    placeholderData: keepPreviousData,
    follows,
    gatherMs: GATHER_MS,
  })

/** Players without a name in Telegram have a number there. */
export const telegramOf = ({ telegram }: Pick<PokerPlayer, 'telegram'>) =>
  telegram && (/^\d+$/.test(telegram) ? `Telegram ${telegram}` : `@${telegram.replace(/^@/, '')}`)
