/*
 * Gathers what a club's tournament screens need into one hook: the club's list, narrowed by status
 * on request, and the writes that create, change and delete. The list comes from a query shared
 * under the club's key, while each write runs through `useWrite`, which hands back the action and
 * its busy flag. Creation names that key among its `reloads`; change and deletion instead pass an
 * `expected` built from the club and the tournament's id.
 */
import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { TablesUpdate } from '@/core/backend/database.types.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { saveTournament } from '@/tournament/structures/actions.ts'
import { clubTournamentsKey, useClubTournamentList } from '../queries.ts'
import { deleteOfClub, expectOf } from './actions.ts'
import { announce } from './announce.ts'
import { clubBlindLevels, type NewTournament, openTournament } from './new-tournament.ts'

interface Options {
  clubId: string
  /** Only tournaments with this status. */
  status?: string
}

/** One club's tournaments and what can be done to them; another club's are never touched. */
export function useClubTournaments({ clubId, status }: Options) {
  const queries = useQueryClient()
  const list = useClubTournamentList(clubId)
  const queryKey = clubTournamentsKey(clubId)

  /** The quick way: published with the club's usual levels, registration open. */
  const [createTournament, isCreating] = useWrite(
    async (given: NewTournament) => {
      // The announcement needs the id that saving returns, so it has to come last; if saving
      // throws, nothing is announced.
      const settings = openTournament(given, clubId)
      const id = await saveTournament(settings, clubBlindLevels(given.timer_duration))
      announce(clubId, { ...given, id })
      return { ...settings, id }
    },
    { reloads: [queryKey], done: 'Турнир создан', failed: 'Ошибка при создании турнира' },
  )
  const [updateTournament, isUpdating] = useWrite(
    async ({ id, ...changes }: TablesUpdate<'tournaments'> & { id: string }) => {
      // Both filters must match, so an id from another club changes no row. The id is split off
      // above and is not written as a column.
      const update = backendClient.from('tournaments').update(changes).eq('id', id).eq('clan_id', clubId)
      const [changed] = await changedRows(update.select())
      return changed
    },
    {
      expected: ({ id }) => expectOf(clubId, id),
      done: 'Турнир обновлён',
      failed: 'Ошибка при обновлении турнира',
    },
  )
  const [deleteTournament, isDeleting] = useWrite((id: string) => deleteOfClub(clubId, id), {
    expected: (id) => expectOf(clubId, id),
    done: 'Турнир удалён',
    failed: 'Ошибка при удалении турнира',
  })

  // `tournaments` is an empty array until the data arrives, so look at `query` to tell waiting or
  // failure from a club with no tournaments.
  return {
    tournaments: list.data?.filter((one) => !status || one.status === status) ?? [],
    query: list,
    createTournament,
    isCreating,
    updateTournament,
    isUpdating,
    deleteTournament,
    isDeleting,
    refetch: () => queries.invalidateQueries({ queryKey }),
  }
}
