import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/** Whose entry in which tournament. */
interface LobbyEntry {
  tournament_id: string
  player_id: string
}

const readOwnEntry = ({ tournament_id, player_id }: LobbyEntry) =>
  unwrap(
    backendClient
      .from('tournament_registrations')
      .select(
        `id, tournament_id, player_id, status, is_own, seat_number, chips, final_position, reentries, additional_sets, ticket_id, earlier_terms,
         pending_reentry, pending_reentry_at, pending_addon, pending_addon_at, reentry_granted, addon_granted,
         answered_at`,
      )
      .match({ tournament_id, player_id })
      .maybeSingle(),
  )

export type OwnEntry = Awaited<ReturnType<typeof readOwnEntry>>

export const ownEntryKey = ({ tournament_id, player_id }: LobbyEntry) => [
  'tournament',
  tournament_id,
  'entry of',
  player_id,
]

/** The player's entry; null when the director has taken it out. */
export const useOwnEntry = (entry: LobbyEntry) =>
  useLiveQuery<OwnEntry | null>({
    queryKey: ownEntryKey(entry),
    queryFn: () => readOwnEntry(entry),
    // Who goes out leaves chips to everybody, which is told of the tournament.
    follows: [`player:${entry.player_id}:entries`, `tournament:${entry.tournament_id}:entries`],
    concerns: (ids, own) => !own || ids.includes(own.id),
    gatherMs: 50,
  })

const readField = (tournamentId: string) =>
  unwrap(
    backendClient
      .from('tournament_counts')
      .select('entries, playing, chips, missing_stacks, rps_pool, tables')
      .eq('tournament_id', tournamentId)
      .maybeSingle(),
  )

export type Field = Awaited<ReturnType<typeof readField>>

/** Hundreds of phones look at it: in a hectic minute they read now and then, not for each player. */
const GATHER_MS = 3000

/** The field, added up by the database; null while nobody has entered. */
export const useField = (tournamentId: string) =>
  useLiveQuery<Field | null>({
    queryKey: ['tournament', tournamentId, 'field'],
    queryFn: () => readField(tournamentId),
    follows: `tournament:${tournamentId}:entries`,
    gatherMs: GATHER_MS,
  })

/** Whether seats have been drawn; false until it is known. */
export const useOthersSeated = (tournamentId: string) => Boolean(useField(tournamentId).data?.tables)
