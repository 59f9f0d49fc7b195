import { setTimeout } from 'node:timers/promises'
import {
  explainTournament,
  findChangedResults,
  findSharedPlace,
  type RatedTournament,
  rateTournament,
} from '../../src/tournament/results/points.ts'
import { callerOf, serviceClient } from './shared/client.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { postResults } from './shared/telegram/results-post.ts'

/** Others may change a tournament while its points are worked out; then they are worked out anew. */
const MOST_TRIES = 30
/** Storing results locks players, who may play elsewhere, so an account may do it only so often a day: enough for many busy evenings. */
const COUNTS = { most: 1000 }
const MOST_AT_ONCE = 100
/** The director gets his answer after this time, even if Telegram hasn't answered yet. */
const LONGEST_POST_MS = 2000

/**
 * Turns the places of tournaments into points and ratings. Called again, it replaces what it wrote before.
 *
 * `tournament_id` names one, `tournament_ids` several of one club. `results` states the places of one, where they
 * aren't the stored ones. `finish` also ends it, with those still in play placed by their stacks, and `publish`
 * shows it to everybody; where `version` says what the director saw, nothing else ends. With `preview` nothing is
 * stored, and each result of a single tournament names its reasons.
 */
export default async function calculateElo(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы рассчитать рейтинги')
  const body = await readJson(request)
  const isMany = Array.isArray(body.tournament_ids)
  const ids = isMany ? (body.tournament_ids as unknown[]).map((id) => text(id)) : [text(body.tournament_id)]
  if (ids.length > MOST_AT_ONCE) return refuse(413, `Не больше ${MOST_AT_ONCE} турниров за раз`)
  const places = readPlaces(body.results)
  const finishes = body.finish === true
  const agreed = text(body.version)

  for (let attempt = 1; ; attempt++) {
    const read = await caller.client.rpc('read_rated_tournaments', { p_tournament_ids: ids })
    if (read.error?.code === '42501') return refuse(403, read.error.message)
    if (read.error || !read.data.length) return refuse(400, 'Не указан турнир')
    if (!finishes && !places && read.data.some((tournament) => !tournament.is_over))
      return refuse(400, 'Турнир ещё не завершён')
    if (agreed && read.data.some(({ is_over, version }) => !is_over && version !== agreed))
      return refuse(409, 'Турнир изменился, пока вы решали')

    const tournaments = read.data.map(({ id, version, is_over, rated }) => {
      const tournament = withPlaces(rated as unknown as RatedTournament, is_over, places)
      const results = rateTournament(tournament)
      const changed = findChangedResults(tournament.results ?? [], results)
      return { id, version, tournament, results, changed }
    })
    // A history that a club brought along has results without entries, and keeps them.
    const rated = tournaments.filter(({ results }) => results.length)
    if (!rated.length && !isMany) return refuse(400, 'Нет участников с корректными позициями')

    // Only a correction can say who really has a place that two have.
    const disputed = rated.filter(({ results }) => findSharedPlace(results))
    const [shared] = isMany || body.preview === true ? [] : disputed
    if (shared)
      return refuse(
        400,
        `${findSharedPlace(shared.results)} место у двух игроков. Исправьте его: «Корректировки» → «Результаты»`,
      )

    const changed = rated.flatMap((one) => one.changed)
    const answer = {
      success: true,
      disputed_tournaments: disputed.map(({ id }) => id),
      changed_results: changed.length,
      changed_players: [...new Set(changed.map((result) => result.player_id))],
      ...(!isMany && { results: rated[0]?.results }),
    }
    if (body.preview === true) {
      const [single] = isMany ? [] : rated
      return reply(single ? { ...answer, results: explainTournament(single.tournament) } : answer)
    }
    if (attempt === 1 && !(await hasLeft(caller, 'counts', COUNTS)))
      return refuse(429, 'Слишком много пересчётов за день. Продолжите завтра')
    const { error } = await serviceClient().rpc('store_tournament_results', {
      p_tournaments: rated
        .filter((one) => !isMany || one.changed.length)
        .map(({ id, version, results }) => ({ id, version, results })),
      p_finishes: finishes,
      p_publishes: body.publish === true,
    })
    if (!error) {
      const hasEnded = finishes && !isMany && !read.data[0]?.is_over
      if (hasEnded) await Promise.race([postWhereWanted(ids[0] ?? ''), setTimeout(LONGEST_POST_MS)])
      return reply(answer)
    }
    if (error.code === 'P0001') return refuse(400, error.message)
    if (error.code !== 'PT409') throw error
    if (attempt === MOST_TRIES) return refuse(409, 'Турнир ещё меняют другие. Попробуйте ещё раз')
  }
}

/** Posts the results where the club wants it. The tournament has ended, so a failure is only logged. */
async function postWhereWanted(tournamentId: string) {
  const service = serviceClient()
  try {
    const { data } = await service
      .from('tournaments')
      .select('club:clans(auto_post_results)')
      .eq('id', tournamentId)
      .single()
    if (data?.club?.auto_post_results) await postResults(service, tournamentId)
  } catch (error) {
    console.warn('[Functions] results not posted:', error)
  }
}

/** The place of each player; what is no place is left out. */
function readPlaces(sent: unknown): Map<string, number> | undefined {
  if (!Array.isArray(sent)) return undefined
  const places = sent.map(
    (result) => [text(result?.player_id), Math.trunc(Number(result?.position))] as const,
  )
  return new Map(places.filter(([player, place]) => player && place > 0))
}

/** The field with the given places. While the tournament is still played, only players with a place belong to it. */
const withPlaces = (
  tournament: RatedTournament,
  isOver: boolean | null,
  places?: Map<string, number>,
): RatedTournament =>
  places
    ? {
        ...tournament,
        entries: tournament.entries.map((entry) => ({
          ...entry,
          place: places.get(entry.player_id) ?? null,
          has_played: isOver === true && entry.has_played,
        })),
      }
    : tournament
