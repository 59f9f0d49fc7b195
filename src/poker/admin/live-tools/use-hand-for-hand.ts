import { backendClient } from '@/core/backend/backend-client.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { accepted } from '../../tournaments/actions.ts'
import type { TournamentStatus } from '../../tournaments/online-entry.ts'
import { type PlayedTable, useTournamentPlay } from './queries.ts'

/** Has ended its hand and waits for the others; where one is alone, there is nothing to wait for. */
export const isWaiting = ({ status, playersRemaining, hand }: PlayedTable) =>
  status === 'waiting' || (playersRemaining < 2 && hand?.completed_at !== null)

/** Each table plays one hand, and all begin the next together. */
export function useHandForHand({ id, status }: { id: string; status: TournamentStatus }) {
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

  const isActive = status === 'hand_for_hand'
  return {
    isActive,
    tables,
    allTablesReady: isActive && tables.length > 0 && tables.every(isWaiting),
    mayToggle: isActive || status === 'running',
    toggleHandForHand,
    startNextHand,
    loading: isToggling || isStarting,
  }
}
