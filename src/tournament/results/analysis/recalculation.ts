import { useState } from 'react'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { confirmChange, confirmRecount, describeChange } from '../../record/confirm-recount.ts'
import { findLatestFinished, recalculateTournament, recalculateTournaments } from '../actions.ts'

/** Counts the finished tournament created last anew, of one club or of all, once it is known what that would change. */
export const useLatestRecalculation = (clubId?: string) =>
  useWrite(
    async () => {
      const latest = await findLatestFinished(clubId, 'created_at')
      if (!latest) throw new Refused('Нет завершенных турниров для пересчета')
      if (!(await confirmRecount(latest))) return null
      await recalculateTournament(latest.id)
      return latest.name
    },
    {
      done: (name) =>
        name ? `Рейтинги успешно пересчитаны для турнира "${name}" с пул-системой!` : undefined,
      failed: 'Ошибка при пересчете рейтингов',
    },
  )

/** So many tournaments a request: few enough for progress to be seen, many enough to be quick. */
const BATCH = 25

/** Goes through all tournaments of a club that have results, the oldest first. */
async function countClub(clubId: string, preview: boolean, tell: (share: number) => void) {
  const tournaments = await readAllRows(() =>
    backendClient
      .from('tournaments')
      .select('id, name, game_results!inner(id)')
      .eq('clan_id', clubId)
      .in('status', ['finished', 'completed'])
      .limit(1, { referencedTable: 'game_results' })
      .order('finished_at')
      .order('id'),
  )
  const players = new Set<string>()
  const disputed = new Set<string>()
  let results = 0
  for (let done = 0; done < tournaments.length; done += BATCH) {
    tell(done / tournaments.length)
    const batch = tournaments.slice(done, done + BATCH).map(({ id }) => id)
    const changed = await recalculateTournaments(batch, preview)
    results += changed.changed_results
    for (const player of changed.changed_players) players.add(player)
    for (const tournament of changed.disputed_tournaments) disputed.add(tournament)
  }
  return {
    results,
    players: players.size,
    disputed: tournaments.filter(({ id }) => disputed.has(id)).map(({ name }) => `«${name}»`),
  }
}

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
      const foreseen = await confirmChange('Пересчитать результаты клуба?', () =>
        countClub(clubId, true, (done) => setShare(done / 3)),
      )
      if (!foreseen) return null
      if (foreseen.results) await countClub(clubId, false, (done) => setShare((1 + 2 * done) / 3))
      await unwrap(backendClient.rpc('recount_ratings', { p_clan_id: clubId }))
      if (foreseen.disputed.length)
        toast.warning(
          'Рейтинги пересчитаны, проверьте места',
          `Одно место у двух игроков: ${foreseen.disputed.join(', ')}`,
        )
      return foreseen
    },
    {
      done(changed) {
        if (!changed || changed.disputed.length) return undefined
        return [
          'Рейтинги пересчитаны',
          changed.results ? `Изменено: ${describeChange(changed)}` : 'Все результаты уже были верны',
        ]
      },
      failed: 'Не удалось пересчитать рейтинги',
    },
  )
  return { recalculate, isRunning, share }
}
