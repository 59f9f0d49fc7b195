/*
 * Reads diamond movements for the list and for the file from one query, so both apply the same
 * search, order and exclusion of players with a bot_kind. The inner join lets conditions on the
 * player drop whole movements. Sorting by id after the time keeps movements of the same moment in
 * a fixed order from one page to the next.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { readPage } from '@/core/backend/read-page.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { patternsOf } from '@/core/reading/word-patterns.ts'
import { GATHER_MS, PAGE } from '../queries.ts'

/**
 * The common start of the keys of all searches and pages; DIAMONDS names it for reloading after a
 * write.
 */
export const MOVEMENTS = ['diamond movements']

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

const readMovements = (sought: string, page: number) => readPage(selectMovements(sought), page, PAGE)

export type DiamondMovement = Awaited<ReturnType<typeof readMovements>>['rows'][number]

/** What people have got and paid, a page at a time. */
export const useMovements = (sought: string, page: number) =>
  useLiveQuery({
    queryKey: [...MOVEMENTS, sought, page],
    queryFn: () => readMovements(sought, page),
    placeholderData: keepPreviousData,
    follows: 'online:wallets',
    gatherMs: GATHER_MS,
  })

export const readAllMovements = (sought: string) => readAllRows(() => selectMovements(sought))
