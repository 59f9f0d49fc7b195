/*
 * Loads the results, knockouts and bounty targets of one tournament side by side and returns them
 * together. If one of the three reads fails, the whole call fails, so callers never get a partial
 * picture.
 */
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

/** What a tournament came to: the places with their points, who put whom out, and the heads that were hunted. */
export async function readPlayed(tournamentId: string) {
  // Both ordered lists end with the id, so that rows with an equal position or time still come in
  // one definite order, however many requests it takes to read them.
  const [results, knockouts, targets] = await Promise.all([
    readAllRows(() =>
      backendClient
        .from('game_results')
        .select(
          'id, tournament_id, player_id, position, elo_before, elo_after, elo_change, player:players(id, name, avatar_url)',
        )
        .eq('tournament_id', tournamentId)
        .order('position')
        .order('id'),
    ),
    readAllRows(() =>
      backendClient
        .from('knockouts')
        .select('eliminator_id, bounty_rps')
        .eq('tournament_id', tournamentId)
        .order('created_at')
        .order('id'),
    ),
    unwrap(
      backendClient
        .from('tournament_bounty_targets')
        .select('player_id, claimed_by, bounty_rps')
        .eq('tournament_id', tournamentId),
    ),
  ])
  return { results, knockouts, targets }
}
