import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Order } from '@/ui/data-table.ts'

const PLAYERS_KEY = ['players and accounts']

const findPlayers = (sought: string, order: Order, limit: number) =>
  unwrap(
    backendClient.rpc('find_players_and_accounts', {
      p_sought: sought.trim(),
      p_order: order.by,
      p_descending: Boolean(order.isDescending),
      p_limit: limit,
    }),
  )

export const usePlayersAndAccounts = (sought: string, order: Order, limit: number) =>
  useQuery({
    queryKey: [...PLAYERS_KEY, sought, order, limit],
    queryFn: () => findPlayers(sought, order, limit),
    placeholderData: keepPreviousData,
  })

/** Somebody with the account that he signs in with, if he has one. */
export type PlayerWithAccount = Awaited<ReturnType<typeof findPlayers>>[number]

export const usePlayerTotals = () =>
  useQuery({
    queryKey: [...PLAYERS_KEY, 'totals'],
    queryFn: () => unwrap(backendClient.rpc('get_player_totals').single()),
  })
