/*
 * Reads a person's clubs and results together as one live query and fills the gaps in the results,
 * so that components get ready values.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

async function readPerson(playerId: string) {
  const asked = { p_player_id: playerId }
  // Both calls run at once, and if either rejects, the whole read rejects: a caller never gets
  // clubs without results.
  const [clubs, results] = await Promise.all([
    unwrap(backendClient.rpc('get_person_clubs', asked)),
    unwrap(backendClient.rpc('get_person_results', asked)),
  ])
  // Clan_id is passed on untouched, since its absence is what marks a game outside clubs.
  return {
    clubs,
    results: results.map((result) => ({
      ...result,
      tournament_name: result.tournament_name ?? 'Турнир',
      elo_change: result.elo_change ?? 0,
      knockout_bounty_earned: result.knockout_bounty_earned ?? 0,
    })),
  }
}

/** A person over all the public clubs that he has played in. */
export type PersonOverClubs = Awaited<ReturnType<typeof readPerson>>

export const usePersonOverClubs = (playerId: string) =>
  useLiveQuery({
    queryKey: ['person-over-clubs', playerId],
    queryFn: () => readPerson(playerId),
    follows: `player:${playerId}:results`,
  })
