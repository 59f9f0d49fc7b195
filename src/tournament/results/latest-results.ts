import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { sum } from '@/core/sum.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isKnockout } from '@/tournament/record/formats.ts'

async function readLatest(clubId: string | undefined, publicOnly: boolean) {
  const finished = backendClient
    .from('tournaments')
    .select(
      `id, name, tournament_format, finished_at, club:clans(is_public),
        game_results(id, position, elo_change, player:players(id, name, avatar_url)),
        knockouts(eliminator_id, bounty_rps)`,
    )
    .eq('is_published', true)
    .in('status', ['finished', 'completed'])
    .order('finished_at', { ascending: false, nullsFirst: false })
    .order('id')
  const ofClub = clubId ? finished.eq('clan_id', clubId) : finished
  // One or two may have no results yet, or belong to a club that the portal doesn't show.
  const tournaments = await unwrap(ofClub.limit(publicOnly ? 20 : 3))
  const latest = tournaments.find(
    ({ game_results, club }) => game_results.length && (!publicOnly || club?.is_public),
  )
  if (!latest) return null
  const { id, name, tournament_format, game_results, knockouts } = latest
  const paysForHeads = isKnockout(tournament_format)
  return {
    tournament: { id, name, isKnockout: paysForHeads },
    results: game_results
      .map((result) => {
        const made = paysForHeads ? knockouts.filter((one) => one.eliminator_id === result.player.id) : []
        return {
          ...result,
          knockouts: made.length,
          bounty: sum(made.map(({ bounty_rps }) => bounty_rps ?? 0)),
        }
      })
      .sort((one, other) => (one.position ?? Infinity) - (other.position ?? Infinity)),
  }
}

export type LatestEvening = NonNullable<Awaited<ReturnType<typeof readLatest>>>

/** How the tournament that ended last was played out: a club's, or any; null while none has ended. */
export const useLatestResults = (clubId?: string, publicOnly = false) =>
  useLiveQuery({
    queryKey: ['latest-results', clubId, publicOnly],
    queryFn: () => readLatest(clubId, publicOnly),
    follows: clubId ? `club:${clubId}:tournaments` : 'tournaments:published',
    gatherMs: 2000,
  })
