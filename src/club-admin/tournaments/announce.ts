import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { sendAdminPush } from '@/core/notifications/admin-push.ts'
import { sendClubPush } from '@/core/notifications/club-push.ts'
import type { ClubTournament } from '../queries.ts'

type Announced = Pick<ClubTournament, 'id' | 'name'>

/** Tells the club's head and its players that they can enter: once for each tournament, however often it is hidden. */
export async function announce(clubId: string, { id, name }: Announced) {
  const change = { announced_at: new Date(backendNow()).toISOString() }
  const untold = backendClient.from('tournaments').update(change).eq('id', id).is('announced_at', null)
  const { data } = await untold.select('start_time, time_zone')
  const [played] = data ?? []
  if (!played) return
  const about = { tournamentId: id, tournamentName: name }
  sendAdminPush({ clubId }, { event: 'tournament_published', ...about })
  const start = { startTime: played.start_time, timeZone: played.time_zone }
  sendClubPush(clubId, { event: 'tournament_new', ...start, ...about })
}
