import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useMemo, useRef } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { readShown } from '@/core/writing/expected-changes.ts'
import type { Messages } from '@/core/writing/messages.ts'
import { runWrite } from '@/core/writing/run-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { finishTournament } from '../record/calculate-ratings.ts'
import { isFinished } from '../record/statuses.ts'
import { changeActions } from './change-actions.ts'
import { endAsAgreed } from './ending/end-as-agreed.tsx'
import type { EntryContext, EntryRules } from './entry-context.ts'
import { leavingActions } from './knockouts/leaving-actions.ts'
import { type Entry, entriesKey } from './queries.ts'
import { registerActions } from './register/register-actions.ts'
import { seatActions } from './seats/seat-actions.ts'

/** How the tournament ends. */
const endingActions = (context: EntryContext) => ({
  /** Gives those who are out their places anew, by the time at which they went. */
  rankPlayers: (texts: Messages<true>) =>
    context.write({
      ...texts,
      name: 'places',
      async send() {
        const tournament = { tournament_id_param: context.tournament.id }
        await unwrap(backendClient.rpc('calculate_final_positions', tournament))
        return true as const
      },
    }),

  /** Places, results and ratings are stored together. Once it is over they are counted again. */
  finishTournamentWithRatings: () =>
    context.write({
      name: 'finish',
      send() {
        const { id, status } = context.tournament
        if (isFinished(status)) return finishTournament(id)
        return endAsAgreed(id, (version) => finishTournament(id, version), { isDecided: true })
      },
      done: (ended) => ended && ['Турнир завершен', 'Рейтинги обновлены'],
      failed: 'Не удалось завершить турнир',
    }),
})

const createEntryActions = (context: EntryContext) => ({
  ...registerActions(context),
  ...changeActions(context),
  ...seatActions(context),
  ...leavingActions(context),
  ...endingActions(context),
})

export type EntryActions = ReturnType<typeof createEntryActions>

function createEntryContext(
  queries: QueryClient,
  current: { readonly current: Pick<EntryContext, 'tournament' | 'rules'> },
): EntryContext {
  const tournamentId = () => current.current.tournament.id
  return {
    get tournament() {
      return current.current.tournament
    },
    get rules() {
      return current.current.rules
    },
    get shown() {
      return readShown<Entry[]>(queries, entriesKey(tournamentId())) ?? []
    },
    write: (write) => runWrite(queries, { ...write, name: `${tournamentId()} ${write.name}` }),
  }
}

/**
 * What directors do to a tournament's entries. Each action shows at once, says how it ended, never throws and
 * gives undefined after a failure. The functions stay the same while the tournament changes, so that rows
 * needn't be drawn anew. A button that shows its waiting wraps one in `useWrite`.
 */
export function useEntryActions(tournament: Tables<'tournaments'>, rules: EntryRules): EntryActions {
  const queries = useQueryClient()
  const current = useRef({ tournament, rules })
  current.current = { tournament, rules }
  return useMemo(() => createEntryActions(createEntryContext(queries, current)), [queries])
}
