import { useState } from 'react'
import { backendClient } from '@/core/backend-client.ts'
import { invokeEdgeFunctionWithRetry } from '@/core/functions.ts'
import { changedRows, Refused, unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/confirm.tsx'
import { counted } from '@/ui/format.ts'
import type { ExplainedResult, RatedResult } from './points.ts'
import { type EndedTournament, tellResults } from './tell-results.ts'

interface Counted<Result = RatedResult> {
  /** The winner first; only of a single tournament. */
  results?: Result[]
  changed_results: number
  changed_players: string[]
}

/** Calls the backend's rating function: see `calculate-elo` for what it takes. */
async function calculateRatings<Result>(request: object): Promise<Counted<Result>> {
  const { data, error } = await invokeEdgeFunctionWithRetry<Counted<Result> & { error?: string }>(
    'calculate-elo',
    request,
  )
  if (typeof data?.error === 'string') throw new Refused(data.error)
  if (error || !data) throw error
  return data
}

/**
 * Ends a tournament: places, results and ratings are stored together or not at all, and doing it again changes
 * nothing.
 */
export const finishTournament = async (id: string): Promise<RatedResult[]> =>
  (await calculateRatings<RatedResult>({ tournament_id: id, finish: true })).results ?? []

/** A club's tournament is shown to everybody as soon as it has ended, and each player is told his result. */
export async function finishClubTournament(tournament: EndedTournament): Promise<RatedResult[]> {
  const ended = { tournament_id: tournament.id, finish: true, publish: true }
  const { results = [], changed_results } = await calculateRatings<RatedResult>(ended)
  // Whoever ends it a second time has changed nothing.
  if (changed_results) tellResults(tournament, results)
  return results
}

/** Counts the results of a finished tournament anew. */
export const recalculateTournament = (tournamentId: string) =>
  calculateRatings<RatedResult>({ tournament_id: tournamentId })

/** What a finished tournament's results are by today's rules, each with its reasons; nothing is stored. */
export const previewResults = async (tournamentId: string): Promise<ExplainedResult[]> =>
  (await calculateRatings<ExplainedResult>({ tournament_id: tournamentId, preview: true })).results ?? []

/** The tournament that ended last, of one club or of all; null when there is none. */
export async function findLatestFinished(clubId?: string) {
  const finished = backendClient
    .from('tournaments')
    .select('id, name')
    .in('status', ['finished', 'completed'])
    .order('finished_at', { ascending: false, nullsFirst: false })
    .limit(1)
  return (await unwrap(clubId ? finished.eq('clan_id', clubId) : finished))[0] ?? null
}

/** Counts the tournament that ended last anew. */
export const useLatestRecalculation = (clubId?: string) =>
  useWrite(
    async () => {
      const latest = await findLatestFinished(clubId)
      if (!latest) throw new Refused('Нет завершенных турниров для пересчета')
      await recalculateTournament(latest.id)
      return latest.name
    },
    {
      done: (name) => `Рейтинги успешно пересчитаны для турнира "${name}" с пул-системой!`,
      failed: 'Ошибка при пересчете рейтингов',
    },
  )

/** So many tournaments a request: few enough for progress to be seen, many enough to be quick. */
const BATCH = 25

/** Goes through all tournaments of a club that have results, the oldest first. */
async function countClub(clubId: string, preview: boolean, tell: (share: number) => void) {
  const tournaments = await unwrap(
    backendClient
      .from('tournaments')
      .select('id, game_results!inner(id)')
      .eq('clan_id', clubId)
      .in('status', ['finished', 'completed'])
      .limit(1, { referencedTable: 'game_results' })
      .order('finished_at'),
  )
  const players = new Set<string>()
  let results = 0
  for (let done = 0; done < tournaments.length; done += BATCH) {
    tell(done / tournaments.length)
    const batch = tournaments.slice(done, done + BATCH).map(({ id }) => id)
    const changed = await calculateRatings({ tournament_ids: batch, preview })
    results += changed.changed_results
    for (const player of changed.changed_players) players.add(player)
  }
  return { tournaments: tournaments.length, results, players: players.size }
}

const RESULTS = ['результат', 'результата', 'результатов'] as const
const OF_PLAYERS = ['игрока', 'игроков', 'игроков'] as const

/**
 * Counts all results of a club anew by today's rules, and its members' ratings from them. It says first what would
 * change; after a break it can simply be started again. `share` is how far it has come, from 0 to 1.
 */
export function useClubRecalculation(clubId: string) {
  const [share, setShare] = useState(0)
  const [recalculate, isRunning] = useWrite(
    async () => {
      setShare(0)
      // Looking takes about a third of the time.
      const foreseen = await countClub(clubId, true, (done) => setShare(done / 3))
      if (foreseen.results) {
        const isWanted = await confirm({
          title: 'Пересчитать результаты клуба?',
          text: `Изменится ${counted(foreseen.results, RESULTS)} у ${counted(foreseen.players, OF_PLAYERS)}. Исправленные вручную очки посчитаются заново.`,
          action: 'Пересчитать',
        })
        if (!isWanted) return null
        await countClub(clubId, false, (done) => setShare((1 + 2 * done) / 3))
      }
      await unwrap(backendClient.rpc('recount_ratings', { p_clan_id: clubId }))
      return foreseen
    },
    {
      done(changed) {
        if (!changed) return undefined
        const { results, players } = changed
        return [
          'Рейтинги пересчитаны',
          results
            ? `Изменено: ${counted(results, RESULTS)} у ${counted(players, OF_PLAYERS)}`
            : 'Все результаты уже были верны',
        ]
      },
      failed: 'Не удалось пересчитать рейтинги',
    },
  )
  return { recalculate, isRunning, share }
}

/** Posts the results in the club's Telegram channel. */
export async function postResultsToTelegram(tournamentId: string) {
  const { data, error } = await invokeEdgeFunctionWithRetry<{ success: boolean; error?: string }>(
    'post-tournament-results',
    { tournament_id: tournamentId },
  )
  if (data && !data.success) throw new Refused(data.error ?? 'Ошибка при публикации')
  if (error) throw error
}

/** Shows the results on the site. */
export const publishTournamentResults = ({ id, finished_at }: { id: string; finished_at: string | null }) =>
  changedRows(
    backendClient
      .from('tournaments')
      .update({ is_published: true, finished_at: finished_at ?? new Date().toISOString() })
      .eq('id', id)
      .select('id'),
  )
