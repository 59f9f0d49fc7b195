import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { GATHER_MS } from '../queries.ts'

export const MOVEMENTS = ['diamond movements']
export const MOST_MOVEMENTS = 100

const readMovements = () =>
  unwrap(
    backendClient
      .from('diamond_transactions')
      .select('*, player:players!inner(name)')
      .is('player.bot_kind', null)
      .order('created_at', { ascending: false })
      .order('id')
      .limit(MOST_MOVEMENTS),
  )

export type DiamondMovement = Awaited<ReturnType<typeof readMovements>>[number]

/** What people have got and paid lately, the newest first. */
export const useMovements = () =>
  useLiveQuery({
    queryKey: MOVEMENTS,
    queryFn: readMovements,
    follows: 'online:wallets',
    gatherMs: GATHER_MS,
  })
