import { bookOnce } from '@/core/writing/book-once.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { playerEntriesKey } from '@/tournament/schedule/player-entries.ts'

/** Pays for a live tournament with one entry of a ticket, and enters the player if he has not entered yet. */
export const useTicketSpending = (playerId: string) =>
  useWrite(
    async (tournament: { id: string; name: string }, ticketId: string) => {
      const { success, error } = await bookOnce('use_tournament_ticket', {
        p_ticket_id: ticketId,
        p_tournament_id: tournament.id,
      })
      if (!success) throw new Refused(error ?? undefined)
      return tournament.name
    },
    {
      done: (name) => ['Вход использован!', `Вы записаны на «${name}»`],
      failed: 'Ошибка при использовании билета',
      reloads: [playerEntriesKey(playerId), ['player', playerId, 'tickets']],
    },
  )
