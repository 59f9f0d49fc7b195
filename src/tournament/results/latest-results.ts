/*
 * Finds the published tournament that finished last and turns its results into a ranking with
 * knockouts and bounties per player. The hook picks the scope, a club or the whole site, and
 * readLatest queries and shapes the data for it.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { sum } from '@/core/sum.ts'
import { unwrap } from '@/core/writing/write.ts'
import { isKnockout } from '@/tournament/record/formats.ts'

/**
 * The inner join drops tournaments without results, while one without knockouts stays and brings
 * an empty list.
 */
const COLUMNS = `id, name, tournament_format,
  game_results!inner(id, position, elo_change, player:players(id, name, avatar_url)),
  knockouts(eliminator_id, bounty_rps)` as const

async function readLatest(clubId: string | undefined, isPortal: boolean) {
  // Tournaments without a finishing time sort last, and the id settles equal times, so the single
  // row taken is the same on each read.
  const finished = backendClient
    .from('tournaments')
    .select(COLUMNS)
    .eq('is_published', true)
    .in('status', ['finished', 'completed'])
    .order('finished_at', { ascending: false, nullsFirst: false })
    .order('id')
    .limit(1)
  const [latest] = await unwrap(
    clubId ? finished.eq('clan_id', clubId) : finished.is(isPortal ? 'is_on_portal' : 'is_listed', true),
  )
  if (!latest) return null
  const { id, name, tournament_format, game_results, knockouts } = latest
  const paysForHeads = isKnockout(tournament_format)
  // Over all clubs a price on a head counts as well.
  const showsKnockouts = paysForHeads || !clubId
  // Results without a position sort as Infinity, behind those with one.
  return {
    tournament: { id, name, isKnockout: paysForHeads },
    results: game_results
      .map((result) => {
        // Two knockouts by a player worth 50 and null give him knockouts 2 and bounty 50.
        const made = showsKnockouts ? knockouts.filter((one) => one.eliminator_id === result.player.id) : []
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

/**
 * How the tournament that ended last was played out: a club's, or any, on the portal one of a public club. Null while
 * none has ended.
 */
export function useLatestResults(clubId?: string) {
  const { mode } = useSite()
  // Without a club the key holds the site's mode, because the mode decides which tournaments are
  // read.
  return useLiveQuery({
    queryKey: ['latest-results', clubId ?? mode],
    queryFn: () => readLatest(clubId, !clubId && mode === 'aggregator'),
    follows: clubId ? `club:${clubId}:tournaments` : 'tournaments:published',
    gatherMs: 2000,
  })
}
