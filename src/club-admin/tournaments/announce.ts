import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { sendAdminPush } from '@/core/notifications/admin-push.ts'
import { sendClubPush } from '@/core/notifications/club-push.ts'
import { failureText, isRefusal } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import type { ClubTournament } from '../queries.ts'

type Announced = Pick<ClubTournament, 'id' | 'name'>

/** So long after its start nobody comes any more: it is entered from paper. */
const PAST_MS = 3 * 3_600_000

/**
 * Tells the club's head and its players that they can enter: once for each tournament, however often it is hidden. Nobody waits
 * for this, but whoever opened it hears when they weren't told, or may not have been.
 */
export async function announce(clubId: string, { id, name }: Announced) {
  const note = (announced_at: string | null) =>
    backendClient.from('tournaments').update({ announced_at }).eq('id', id)
  const { data } = await note(new Date(backendNow()).toISOString())
    .is('announced_at', null)
    .gt('start_time', new Date(backendNow() - PAST_MS).toISOString())
    .select('start_time, time_zone')
  const [played] = data ?? []
  if (!played) return
  const about = { tournamentId: id, tournamentName: name }
  sendAdminPush({ clubId }, { event: 'tournament_published', ...about })
  const start = { startTime: played.start_time, timeZone: played.time_zone }
  try {
    await sendClubPush(clubId, { event: 'tournament_new', ...start, ...about })
  } catch (error) {
    // Without an answer some may have it already, and nobody is to get it twice.
    if (!isRefusal(error))
      return toast.error('Неизвестно, узнали ли игроки о турнире', `«${name}»: сервер не ответил`)
    await note(null)
    toast.error('Игроки не узнали о турнире', `«${name}»: ${failureText(error)}`)
  }
}
