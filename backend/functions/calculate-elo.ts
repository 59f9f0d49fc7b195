import type { Json } from '../../src/core/backend/database.types.ts'
import {
  explainTournament,
  findChangedResults,
  findSharedPlace,
  type RatedTournament,
  rateTournament,
} from '../../src/tournament/results/points.ts'
import { type Caller, callerOf, serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/** Others may change a tournament while its points are worked out; then they are worked out anew. */
const MOST_TRIES = 30
/** Storing results locks players, who may play elsewhere, so an account may do it only so often a day: enough for many busy evenings. */
const COUNTS = { most: 1000 }
const MOST_AT_ONCE = 100

/**
 * Turns the places of tournaments into points and ratings. Called again, it replaces what it wrote before.
 *
 * `tournament_ids` names several of one club, `tournament_id` a single one. Of that, `results` states the places, where they
 * aren't the stored ones. `finish` also ends it, with those still in play placed by their stacks, and `publish` shows it to
 * everybody; where `version` says what the director saw, nothing else ends. With `preview` nothing is stored, and each result
 * of a single tournament names its reasons.
 *
 * Players hear of their first results by themselves; with `tells` whoever has another one by now, and with `tells: false` nobody.
 */
async function calculateElo(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы рассчитать рейтинги')
  const body = await readJson(request)
  const work = Array.isArray(body.tournament_ids) ? countMany : countOne
  const store = createStore(caller)
  for (let tries = 0; tries < MOST_TRIES; tries++) {
    const answer = await work(caller, body, store)
    if (answer !== 'changed meanwhile') return answer
  }
  return refuse(409, 'Турнир ещё меняют другие. Попробуйте ещё раз')
}

export default once(calculateElo)

type Body = Record<string, unknown>
type Store = ReturnType<typeof createStore>

async function countMany(caller: Caller, body: Body, store: Store) {
  const ids = (body.tournament_ids as unknown[]).map((id) => text(id))
  if (ids.length > MOST_AT_ONCE) return refuse(413, `Не больше ${MOST_AT_ONCE} турниров за раз`)
  const read = await readTournaments(caller, ids)
  if (read instanceof Response) return read
  // A history that a club brought along has results without entries, and keeps them.
  const counted = read.map((one) => count(one)).filter(({ results }) => results.length)
  if (body.preview === true) return reply(summarise(counted))
  const stored = await store(counted.filter(({ changed }) => changed.length))
  return stored === 'stored' ? reply(summarise(counted)) : stored
}

async function countOne(caller: Caller, body: Body, store: Store) {
  const id = text(body.tournament_id)
  const places = readPlaces(body.results)
  const finishes = body.finish === true
  const read = await readTournaments(caller, [id], finishes || places !== undefined)
  if (read instanceof Response) return read
  const [one] = read as [ReadTournament]
  const agreed = text(body.version)
  if (agreed && !one.is_over && one.version !== agreed) return refuse(409, 'Турнир изменился, пока вы решали')

  const tournament = withPlaces(one.rated, one.is_over, places)
  const counted = count({ ...one, rated: tournament })
  if (!counted.results.length) return refuse(400, 'Нет участников с корректными позициями')
  const answer = { ...summarise([counted]), results: counted.results }
  if (body.preview === true) return reply({ ...answer, results: explainTournament(tournament) })
  // Only a correction can say who really has a place that two have.
  const shared = findSharedPlace(counted.results)
  if (shared)
    return refuse(400, `${shared} место у двух игроков. Исправьте его: «Корректировки» → «Результаты»`)

  const isAsked = body.tells === true
  const isNews = isAsked || (body.tells !== false && !one.rated.results?.length)
  const told = isNews ? answer.changed_players : []
  const stored = await store([{ ...counted, told, is_asked: isAsked }], finishes, body.publish === true)
  return stored === 'stored' ? reply(answer) : stored
}

interface ReadTournament {
  id: string
  /** What the director has agreed to. */
  version: string
  /** What the points were worked out from. */
  rated_version: string
  is_over: boolean
  rated: RatedTournament
}

async function readTournaments(
  { client }: Caller,
  ids: string[],
  mayBePlayed = false,
): Promise<ReadTournament[] | Response> {
  const { data, error } = await client.rpc('read_rated_tournaments', { p_tournament_ids: ids })
  if (error?.code === '42501') return refuse(403, error.message)
  if (!data?.length) return refuse(400, 'Не указан турнир')
  if (!mayBePlayed && data.some(({ is_over }) => !is_over)) return refuse(400, 'Турнир ещё не завершён')
  return data as unknown as ReadTournament[]
}

function count({ id, rated_version, rated }: ReadTournament) {
  const results = rateTournament(rated)
  return { id, rated_version, results, changed: findChangedResults(rated.results ?? [], results) }
}
/** `told` are the players who hear of it, also long after the evening where that `is_asked`. */
type Counted = ReturnType<typeof count> & { told?: string[]; is_asked?: boolean }

function summarise(counted: Counted[]) {
  const changed = counted.flatMap((one) => one.changed)
  return {
    success: true,
    disputed_tournaments: counted.filter(({ results }) => findSharedPlace(results)).map(({ id }) => id),
    changed_results: changed.length,
    changed_players: [...new Set(changed.map((result) => result.player_id))],
  }
}

/** Stores what was counted, unless somebody has changed one of the tournaments since it was read. */
function createStore(caller: Caller) {
  let mayStore: Promise<boolean> | undefined
  return async (counted: Counted[], finishes = false, publishes = false) => {
    mayStore ??= hasLeft(caller, 'counts', COUNTS)
    if (!(await mayStore)) return refuse(429, 'Слишком много пересчётов за день. Продолжите завтра')
    const { error } = await serviceClient().rpc('store_tournament_results', {
      p_tournaments: counted.map(({ changed: _, ...stored }) => stored) as unknown as Json,
      p_finishes: finishes,
      p_publishes: publishes,
    })
    if (!error) return 'stored'
    if (error.code === 'PT409') return 'changed meanwhile'
    if (error.code === 'P0001') return refuse(400, error.message)
    throw error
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
