import { keepPreviousData } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { patternsOf } from '@/core/reading/word-patterns.ts'
import { GATHER_MS } from '../queries.ts'

export const MOVEMENTS = ['diamond movements']
export const PAGE = 50

/** Movements of players whose names have all these words, the newest first. */
const selectMovements = (sought: string) =>
  patternsOf(sought)
    .reduce(
      (found, pattern) => found.ilike('player.name', pattern),
      backendClient.from('diamond_transactions').select('*, player:players!inner(name)', { count: 'exact' }),
    )
    .is('player.bot_kind', null)
    .order('created_at', { ascending: false })
    .order('id')

async function readPage(sought: string, page: number) {
  const { data, count, error } = await selectMovements(sought).range((page - 1) * PAGE, page * PAGE - 1)
  if (error) throw error
  return { movements: data, found: count }
}

export type DiamondMovement = Awaited<ReturnType<typeof readPage>>['movements'][number]

/** What people have got and paid, a page at a time. */
export const useMovements = (sought: string, page: number) =>
  useLiveQuery({
    queryKey: [...MOVEMENTS, sought, page],
    queryFn: () => readPage(sought, page),
    placeholderData: keepPreviousData,
    follows: 'online:wallets',
    gatherMs: GATHER_MS,
  })

export const readAllMovements = (sought: string) => readAllRows(() => selectMovements(sought))
