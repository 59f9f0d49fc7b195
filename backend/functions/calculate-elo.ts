import { entryFee } from '../../src/tournament/record/fields.ts'
import { entryMoney } from '../../src/tournament/record/money.ts'
import {
  type FinalResult,
  type RatedField,
  rateResults,
  readPointsSettings,
} from '../../src/tournament/results/points.ts'
import { concludeResults } from '../../src/tournament/seating/places.ts'
import { type Client, callerOf, serviceClient } from './shared/client.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/**
 * Turns the places of a tournament into points and ratings. Called again, it replaces what it wrote
 * before. With `finish` it also ends the tournament, and places those still in play by their stacks.
 */
export default async function calculateElo(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы рассчитать рейтинги')
  const body = await readJson(request)
  const tournamentId = text(body.tournament_id)
  const right = await caller.client.rpc('runs_tournament', { p_tournament_id: tournamentId })
  if (right.error) return refuse(400, 'Не указан турнир')
  if (!right.data) return refuse(403, 'Недостаточно прав для управления турниром')

  const service = serviceClient()
  const played = await readPlayed(service, tournamentId)
  const results = (body.finish === true ? concludeResults(played.entries) : readResults(body.results)).filter(
    (result) => played.field.ratings.has(result.player_id),
  )
  if (!results.length) return refuse(400, 'Нет участников с корректными позициями')

  const rated = rateResults(results, played.field)
  await unwrap(
    service.rpc('store_tournament_results', {
      p_tournament_id: tournamentId,
      p_results: rated,
      p_finishes: body.finish === true,
    }),
  )
  return reply({ success: true, results: rated })
}

async function unwrap<T>(query: PromiseLike<{ data: T; error: unknown }>) {
  const { data, error } = await query
  if (error) throw error
  return data as NonNullable<T>
}

/** One result for each player; what is no result is left out. */
function readResults(sent: unknown): FinalResult[] {
  const count = (value: unknown) => Math.max(0, Math.trunc(Number(value)) || 0)
  const results = (Array.isArray(sent) ? sent : [])
    .map((result) => ({
      player_id: text(result?.player_id),
      position: count(result?.position),
      rebuys: count(result?.rebuys),
      addons: count(result?.addons),
    }))
    .filter((result) => result.player_id && result.position)
  return [...new Map(results.map((result) => [result.player_id, result])).values()]
}

/** All that points depend on, besides the places. */
async function readPlayed(client: Client, tournamentId: string) {
  const [tournament, entries, payouts, claims, settings] = await Promise.all([
    unwrap(client.from('tournaments').select('*').eq('id', tournamentId).single()),
    unwrap(
      client
        .from('tournament_registrations')
        .select('*, player:players(elo_rating, club_ratings(clan_id, elo_rating))')
        .eq('tournament_id', tournamentId),
    ),
    unwrap(
      client
        .from('tournament_payouts')
        .select('percentage, rps_points')
        .eq('tournament_id', tournamentId)
        .order('place'),
    ),
    unwrap(
      client
        .from('tournament_bounty_targets')
        .select('claimed_by, bounty_rps')
        .eq('tournament_id', tournamentId)
        .eq('is_active', false),
    ),
    unwrap(client.from('cms_settings').select('setting_value').eq('setting_key', 'rating_system_config')),
  ])
  // Read after the ratings: when another director finishes at the same moment, they may hold his results.
  const earlier = await unwrap(
    client.from('game_results').select('player_id, elo_before').eq('tournament_id', tournamentId),
  )

  const ratedBefore = new Map(earlier.map((result) => [result.player_id, result.elo_before]))
  const ratingOf = ({ player_id, player }: (typeof entries)[number]) => {
    const inClub = player.club_ratings.find((rating) => rating.clan_id === tournament.clan_id)
    // A rating that holds this tournament's points already is not the one from before it.
    return ratedBefore.get(player_id) ?? (tournament.clan_id ? inClub?.elo_rating : player.elo_rating) ?? 0
  }
  const field: RatedField = {
    payments: entries.map((entry) => entryMoney(tournament, entry)),
    entryFee: entryFee(tournament),
    payouts,
    claims,
    ratings: new Map(entries.map((entry) => [entry.player_id, ratingOf(entry)])),
    settings: readPointsSettings(settings[0]?.setting_value),
  }
  return { entries, field }
}
