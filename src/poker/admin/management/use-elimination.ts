/*
 * Gives back a function that asks first and then has the backend eliminate the player. The answer
 * decides the message: the player leaves after the hand, or is out with a place. Meanwhile the
 * write states what it expects of the waiting orders, which are the ones the player list shows.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { type SeatOrder, seatOrdersKey } from './seat-orders.ts'

/**
 * Just the fields used here, so a whole row of the player list can be passed in.
 */
interface Entrant {
  player_id: string
  chips: number
  player: { name: string }
}

interface Words {
  out: (name: string, place: number | null) => string
  failed: string
}

/** Sends somebody out of an online tournament, after a question. */
export function useElimination(tournamentId: string, { out, failed }: Words) {
  // The expected list drops an earlier 'out' order of the same player before adding the new one at
  // the end, so asking twice leaves one, and his other orders stay. The new one needs no seat or
  // amount, because describeOrder reads neither for 'out'.
  const [send] = useWrite(
    async ({ player_id, player: { name } }: Entrant) => {
      const fate = await unwrap(
        backendClient.rpc('eliminate_online_tournament_player', {
          p_tournament_id: tournamentId,
          p_player_id: player_id,
        }),
      )
      // Returns before the place is put into words, as the elimination is still to come.
      if (fate.is_waiting) return `${name} выбудет после раздачи`
      // The second text is empty unless this elimination ended the tournament.
      return [out(name, fate.finish_position), fate.tournament_completed ? 'Турнир завершён' : ''] as const
    },
    {
      done: (told) => told,
      failed,
      // Whoever is in a hand goes after it.
      expected: ({ player_id }) => [
        expectChange<Pick<SeatOrder, 'player_id' | 'kind'>[]>(seatOrdersKey(tournamentId), (orders) => [
          ...orders.filter((order) => order.player_id !== player_id || order.kind !== 'out'),
          { player_id, kind: 'out' },
        ]),
      ],
    },
  )
  return async (entrant: Entrant) => {
    const isSure = await confirm({
      title: 'Выбывание игрока',
      text: `Вы уверены, что хотите выбить ${entrant.player.name} из турнира? Это действие нельзя отменить. Его фишки (${formatNumber(entrant.chips)}) будут потеряны, и он займёт место, на котором вылетел.`,
      action: 'Выбить',
      danger: true,
    })
    if (isSure) await send(entrant)
  }
}
