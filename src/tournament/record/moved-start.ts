import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import type { Tournament } from './queries.ts'
import { isAhead, takesEntries } from './statuses.ts'

interface Moved
  extends Pick<
    Tournament,
    'clan_id' | 'is_published' | 'is_archived' | 'registration_open' | 'announced_at' | 'announced_start'
  > {
  status: string
}

const HOUR_MS = 3_600_000

/**
 * Whether the club's players hear by themselves that a tournament now begins at `start`: what they have read differs by an hour, and
 * they can still enter. The server tells them by the same rule (`take_tournament_news`).
 */
export function isMoveTold(tournament: Moved, start: string, now: number): boolean {
  const { clan_id, status, is_published, is_archived } = tournament
  if (!clan_id || !is_published || is_archived || !isAhead(status) || !takesEntries(tournament)) return false
  const begins = Date.parse(start)
  const { announced_at, announced_start } = tournament
  const isNews =
    !announced_at || (announced_start && Math.abs(begins - Date.parse(announced_start)) >= HOUR_MS)
  return Boolean(isNews) && begins > now - 3 * HOUR_MS
}

/** What the director still has to do about those who have entered, once he has moved the start. */
export async function tellAboutMove(tournament: Moved, start: string): Promise<string> {
  if (isMoveTold(tournament, start, backendNow())) {
    const switches = backendClient.from('club_pushes').select('tells_players, tournament_new')
    const { data: chosen } = await switches.eq('clan_id', tournament.clan_id ?? '').maybeSingle()
    if (!chosen || (chosen.tells_players && chosen.tournament_new))
      return 'Игроки получат уведомление о новом времени. Предупредите тех, у кого уведомления выключены'
  }
  return 'Записавшимся о новом времени никто не сообщит: предупредите их'
}
