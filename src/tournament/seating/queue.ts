import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { changedRows, isRefusal, isStored, isUnreachable, unwrap } from '@/core/writing/write.ts'
import { QUEUE_CLAIM_WINDOW_MS } from '@/tournament/record/entry-windows.ts'

/**
 * The queue of a full tournament. Nobody has to look after it: the database offers a free place to the next one,
 * and tells him.
 */
export const tournamentQueue = {
  /** In the order of `queue_places`, where each player reads his own place. */
  async getQueueForTournament(tournamentId: string) {
    const waiting = await readAllRows(() =>
      backendClient
        .from('tournament_queue')
        .select('id, player_id, notified_at, created_at, player:players(id, name, avatar_url)')
        .eq('tournament_id', tournamentId)
        .order('notified_at')
        .order('position')
        .order('created_at')
        .order('id'),
    )
    return waiting.map((entry, index) => ({ ...entry, place: index + 1 }))
  },

  /** Gives the player's place in the queue, or why he has none. */
  async joinQueue(tournamentId: string, playerId: string): Promise<{ position: number } | { error: string }> {
    const { data, error } = await backendClient
      .from('tournament_queue')
      .insert({ tournament_id: tournamentId, player_id: playerId })
      .select('position')
      .single()
    if (error && !isStored(error)) {
      if (isRefusal(error) || isUnreachable(error)) throw error
      return { error: error.code === '23505' ? 'Вы уже в очереди' : 'Ошибка при записи в очередь' }
    }
    // The stored number only grows; those before him may have left.
    const { data: standing } = await backendClient
      .from('queue_places')
      .select('place')
      .eq('tournament_id', tournamentId)
      .eq('player_id', playerId)
      .maybeSingle()
    return { position: standing?.place ?? data?.position ?? 1 }
  },

  leaveQueue: (tournamentId: string, playerId: string) =>
    changedRows(
      backendClient
        .from('tournament_queue')
        .delete()
        .eq('tournament_id', tournamentId)
        .eq('player_id', playerId),
      'Вас уже нет в очереди. Возможно, вам дали место в турнире',
    ),

  removeFromQueue: (entryId: string) =>
    changedRows(
      backendClient.from('tournament_queue').delete().eq('id', entryId),
      'Игрока уже нет в очереди',
    ),

  /** Enters somebody who waits. Once he has come he is confirmed like the others. */
  acceptFromQueue: (entryId: string, morePlaces?: number) =>
    unwrap(backendClient.rpc('accept_from_queue', { p_entry_id: entryId, p_more_places: morePlaces })),

  /** In his old place, with the offer that he had: whatever was done to him is taken back. */
  returnToQueue: (tournamentId: string, playerId: string, morePlaces = 0) =>
    unwrap(
      backendClient.rpc('return_to_queue', {
        p_tournament_id: tournamentId,
        p_player_id: playerId,
        p_more_places: morePlaces,
      }),
    ).then(() => true),

  /** Milliseconds; null while he is offered nothing. */
  getNotificationTimeRemaining: (notifiedAt: string | null, now: number): number | null =>
    notifiedAt ? Math.max(0, Date.parse(notifiedAt) + QUEUE_CLAIM_WINDOW_MS - now) : null,
}

export type TournamentQueueEntry = Awaited<ReturnType<typeof tournamentQueue.getQueueForTournament>>[number]
