/*
 * Holds the queries and the deletion behind the administration of players. The search and the
 * totals are cached under keys with a common beginning, and the deletion names that beginning as
 * what to reload, so both can be refreshed together.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useHeadedClub } from '@/core/site/use-headed-club.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { askToDelete } from '@/tournament/results/ratings/ask-to-delete.tsx'
import { removePlayers } from '@/tournament/results/ratings/corrections.ts'
import type { Order } from '@/ui/tables/data-table.ts'

/**
 * TanStack Query matches keys by their beginning, so this one covers each search, order and page.
 */
export const PLAYERS_KEY = ['players and accounts']

export const PAGE = 100

/**
 * Pages count from 1: page 3 skips (3 - 1) * 100 = 200 rows.
 */
const findPlayers = (sought: string, order: Order, page: number) =>
  unwrap(
    backendClient.rpc('find_players_and_accounts', {
      p_sought: sought.trim(),
      p_order: order.by,
      p_descending: Boolean(order.isDescending),
      p_limit: PAGE,
      p_offset: (page - 1) * PAGE,
    }),
  )

export const usePlayersAndAccounts = (sought: string, order: Order, page: number) =>
  useQuery({
    queryKey: [...PLAYERS_KEY, sought, order, page],
    // While another key loads, the previous rows stay as placeholder data, so the list doesn't
    // blink empty between letters or pages.
    queryFn: () => findPlayers(sought, order, page),
    placeholderData: keepPreviousData,
  })

/** Somebody with the account that he signs in with, if he has one. */
export type PlayerWithAccount = Awaited<ReturnType<typeof findPlayers>>[number]

export function usePlayerDeletion() {
  const leadToClub = useHeadedClub()
  return useWrite(
    async (player: PlayerWithAccount) => {
      const send = async () => {
        const gone = await askToDelete([player], 'one')
        return gone && (await removePlayers(gone))
      }
      // The error is replaced by whatever `leadToClub` makes of it and thrown on, so the write
      // still counts as failed.
      const isGone = await send().catch((error) => {
        throw leadToClub(error)
      })
      // A falsy outcome passes through and yields no message; otherwise the name goes to `done`,
      // which puts it into the text.
      return isGone && player.name
    },
    {
      done: (name) =>
        name ? ['Игрок удален', `Игрок ${name} и вся связанная информация удалены из системы`] : undefined,
      failed: 'Ошибка удаления',
      reloads: [PLAYERS_KEY],
    },
  )
}

export const usePlayerTotals = () =>
  useQuery({
    queryKey: [...PLAYERS_KEY, 'totals'],
    queryFn: () => unwrap(backendClient.rpc('get_player_totals').single()),
  })
