import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { accepted } from '../../tournaments/actions.ts'
import type { OnlineTournament } from '../../tournaments/queries.ts'
import { type PlayedTable, useTournamentPlay } from './queries.ts'

/** Whether a table has finished its hand; one with a single player left has none to finish. */
export const isWaiting = ({ status, playersRemaining, hand }: PlayedTable) =>
  status === 'waiting' || (playersRemaining < 2 && hand?.completed_at !== null)

/** Why it can't be changed now. */
const OFF: Partial<Record<OnlineTournament['status'], string>> = {
  break: 'Сейчас перерыв',
  paused: 'Сейчас пауза',
}

/** Hand for hand: each table plays one hand, and all begin the next together. Breaks and pauses don't switch it off. */
export function useHandForHand({ id, status, is_hand_for_hand }: OnlineTournament) {
  const { data: tables = [] } = useTournamentPlay(id)
  const steer = (action: 'hand_for_hand' | 'hands_apart' | 'deal') =>
    accepted(backendClient.rpc('steer_online_tournament', { p_tournament_id: id, p_action: action }))

  const [toggleHandForHand, isToggling] = useWrite(
    (isOn: boolean) => steer(isOn ? 'hand_for_hand' : 'hands_apart').then(() => isOn),
    {
      done: (isOn) =>
        isOn
          ? [
              'Hand-for-Hand активирован - все столы синхронизированы',
              'Следующая раздача начнётся когда все столы будут готовы',
            ]
          : 'Hand-for-Hand отключён',
      failed: 'Ошибка при переключении Hand-for-Hand',
    },
  )
  const [startNextHand, isStarting] = useWrite(() => steer('deal'), {
    done: 'Новая раздача началась на всех столах!',
    failed: 'Ошибка при запуске раздачи',
  })

  const isDealt = status === 'hand_for_hand'
  const mayToggle = isDealt || status === 'running'
  return {
    isActive: is_hand_for_hand,
    tables,
    allTablesReady: isDealt && tables.length > 0 && tables.every(isWaiting),
    mayToggle,
    isOff: !mayToggle && (OFF[status] ?? 'Пока играют несколько столов'),
    toggleHandForHand,
    startNextHand,
    loading: isToggling || isStarting,
  }
}
