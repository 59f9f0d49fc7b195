/*
 * Joins calculating, recounting the ratings and publishing into one chain, and also offers each
 * step by itself. Every step is a write with its own messages and busy flag, and run calls them in
 * that order, stopping at the first that gives no result. The automation settings decide which
 * steps follow a single calculation, while full processing takes all three.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { counted, OF_PLAYERS } from '@/ui/text/format.ts'
import { confirmRecount } from '../../../record/confirm-recount.ts'
import { isRated } from '../../../seating/queries.ts'
import { publishTournamentResults, recalculateTournament } from '../../actions.ts'
import type { RatingAutomation } from './automation.ts'
import { unratedKey } from './queries.ts'

/**
 * With isPreview set it is used only for the numbers in the question; the second call, without it,
 * does the recount.
 */
const recountRatings = (clubId: string | undefined, isPreview: boolean) =>
  unwrap(backendClient.rpc('recount_ratings', { p_clan_id: clubId ?? null, p_preview: isPreview }))

/**
 * Just the fields the steps need, so that both a full tournament and a row of the waiting list
 * fit.
 */
interface UnratedTournament {
  id: string
  name: string | null
  finished_at: string | null
}

/** The steps from a tournament that has ended to ratings that everybody sees. */
export function useRatingSteps(clubId: string | undefined, automation: RatingAutomation) {
  const [calculate, isCalculating, isCalculatingFor] = useWrite(
    async (tournament: UnratedTournament, tells?: boolean) => {
      // A tournament without results is calculated straight away. One that has them needs consent
      // first, and null marks a refusal, which shows no message and ends the chain.
      if ((await isRated(tournament.id)) && !(await confirmRecount(tournament))) return null
      return recalculateTournament(tournament.id, tells)
    },
    {
      done: (calculated) =>
        calculated
          ? [
              'Pool RPS рейтинги рассчитаны',
              `Обновлены рейтинги для ${counted(calculated.results?.length ?? 0, OF_PLAYERS)}`,
            ]
          : undefined,
      failed: 'Ошибка расчета',
      reloads: [unratedKey(clubId)],
    },
  )

  const [recount, isRecounting] = useWrite(
    // After each of several tournaments it is done anew.
    async (isAsked: boolean, _after?: string) => {
      // Asked only when started by hand; within the chain the recount follows without a question.
      if (isAsked) {
        // If the preview finds 3 of 40 ratings changing, the question names both numbers. If it
        // finds none, the question is skipped and the recount still runs.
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
        // Null is a refusal and stays silent, while 0 means that the recount ran and found nobody.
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
  async function run(tournament: UnratedTournament, isWhole: boolean) {
    // A single calculation passes undefined, leaving the choice about notifying to
    // recalculateTournament. Full processing passes the setting.
    const calculated = await calculate(tournament, isWhole ? automation.send_notifications : undefined)
    if (!calculated) return undefined
    // Compared with undefined because a recount of 0 players is a valid result and must not stop
    // the chain before publishing.
    if (
      (isWhole || automation.auto_update_leaderboard) &&
      (await recount(false, tournament.id)) === undefined
    )
      return undefined
    if ((isWhole || automation.auto_publish) && !(await publish(tournament))) return undefined
    return calculated
  }

  async function processTournament(tournament: UnratedTournament & { clan_id: string | null }) {
    // Undefined when any step failed or was declined, so the message about notifications appears
    // only after the whole chain.
    const calculated = await run(tournament, true)
    // Whoever knows his result already doesn't hear of it again.
    if (calculated?.changed_results && tournament.clan_id && automation.send_notifications)
      toast.success('Уведомления отправлены', 'Игроки уведомлены об изменении рейтингов')
  }

  return {
    calculatePoolRps: (tournament: UnratedTournament) => run(tournament, false),
    processTournament,
    // Wrapped so that the click event of a button isn't taken for the isAsked argument.
    recalculateLeaderboard: () => recount(true),
    publish,
    isCalculating,
    isCalculatingFor,
    isRecounting,
    isPublishing,
  }
}

export type RatingSteps = ReturnType<typeof useRatingSteps>
