import { backendClient } from '@/core/backend-client.ts'
import { unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/confirm.tsx'
import { counted } from '@/ui/format.ts'
import { publishTournamentResults, recalculateTournament } from '../../actions.ts'
import type { RatingAutomation } from './automation.ts'
import { unratedKey } from './queries.ts'

const OF_PLAYERS = ['игрока', 'игроков', 'игроков'] as const

const recountRatings = (clubId: string | undefined, isPreview: boolean) =>
  unwrap(backendClient.rpc('recount_ratings', { p_clan_id: clubId ?? null, p_preview: isPreview }))

interface EndedTournament {
  id: string
  finished_at: string | null
}

/** The steps from a tournament that has ended to ratings that everybody sees. */
export function useRatingSteps(clubId: string | undefined, automation: RatingAutomation) {
  const [calculate, isCalculating] = useWrite(
    async (id: string) => (await recalculateTournament(id)).results?.length ?? 0,
    {
      done: (count) => [
        'Pool RPS рейтинги рассчитаны',
        `Обновлены рейтинги для ${counted(count, OF_PLAYERS)}`,
      ],
      failed: 'Ошибка расчета',
      reloads: [unratedKey(clubId)],
    },
  )

  const [recount, isRecounting] = useWrite(
    async (isAsked: boolean) => {
      if (isAsked) {
        const { counted: all, changed } = await recountRatings(clubId, true)
        const isWanted =
          !changed ||
          (await confirm({
            title: 'Пересчитать рейтинги?',
            text: `Рейтинг сложится заново из результатов и изменится у ${counted(changed, OF_PLAYERS)} из ${all}.`,
            action: 'Пересчитать',
          }))
        if (!isWanted) return null
      }
      return (await recountRatings(clubId, false)).counted ?? 0
    },
    {
      done(count) {
        if (count === null) return undefined
        if (!count) return 'Нет игроков в клубе'
        return [
          clubId ? 'Клубный лидерборд обновлён' : 'Лидерборд обновлён',
          `Статистика пересчитана для ${counted(count, OF_PLAYERS)}`,
        ]
      },
      failed: 'Ошибка обновления',
    },
  )

  const [publish, isPublishing] = useWrite(publishTournamentResults, {
    done: ['Результаты опубликованы', 'Результаты турнира доступны на сайте'],
    failed: 'Ошибка публикации',
  })

  /** One after the other; what fails ends it, and says so itself. */
  async function run(tournament: EndedTournament, isWhole: boolean) {
    if ((await calculate(tournament.id)) === undefined) return
    if ((isWhole || automation.auto_update_leaderboard) && (await recount(false)) === undefined) return
    if (isWhole || automation.auto_publish) await publish(tournament)
  }

  return {
    calculatePoolRps: (tournament: EndedTournament) => run(tournament, false),
    processTournament: (tournament: EndedTournament) => run(tournament, true),
    recalculateLeaderboard: () => recount(true),
    publish,
    isCalculating,
    isRecounting,
    isPublishing,
  }
}

export type RatingSteps = ReturnType<typeof useRatingSteps>
