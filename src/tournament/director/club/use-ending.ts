import { useWrite } from '@/core/writing/use-write.ts'
import { finishClubTournament } from '../../results/actions.ts'

/** Ends the tournament once the director is sure; true while he is asked and that is being stored. */
export const useEnding = (tournament: { id: string }) =>
  useWrite(() => finishClubTournament(tournament), {
    done: (results) =>
      results && ['Турнир завершён!', 'Рейтинги обновлены, лидерборд пересчитан, результаты опубликованы'],
    failed: 'Не удалось завершить турнир',
  })
