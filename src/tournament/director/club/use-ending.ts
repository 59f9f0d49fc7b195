import { useWrite } from '@/core/writing/use-write.ts'
import { finishClubTournament } from '../../results/actions.ts'
import { confirmEnd } from '../../seating/ending/confirm-end.tsx'
import type { ClubDirectorPanel } from './tabs.ts'

/** Ends the tournament once the director is sure; true while that is being stored. */
export function useEnding({ tournament, entries }: Pick<ClubDirectorPanel, 'tournament' | 'entries'>) {
  const [finish, isFinishing] = useWrite(() => finishClubTournament(tournament), {
    done: ['Турнир завершён!', 'Рейтинги обновлены, лидерборд пересчитан, результаты опубликованы'],
    failed: 'Не удалось завершить турнир',
  })
  const askToFinish = async () => {
    if (await confirmEnd(tournament, entries)) finish()
  }
  return [askToFinish, isFinishing] as const
}
