import { unwrap } from '../../src/core/writing/write.ts'
import { serviceClient } from './shared/client.ts'
import { readMembers, toHead, toPlayers } from './shared/club-pushes.ts'
import { type Parcel, pushPeople } from './shared/push-people.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { isOwnCall } from './shared/rights.ts'

const takeDue = (now: Date) =>
  unwrap(
    serviceClient()
      .rpc('take_timed_pushes', { p_now: now.toISOString() })
      .select(
        `event, tournament:tournaments!inner(id, name, start_time, time_zone,
           club:clans!inner(id, don_player_id, chosen:club_pushes(tournament_gameday_title, tournament_gameday_body)))`,
      ),
  )

type Due = Awaited<ReturnType<typeof takeDue>>[number]

/**
 * Reminds the heads of clubs that a tournament begins soon, and their players on its morning. The scheduler calls it
 * every minute; `now` is for whoever wants to know what will be sent at another time.
 */
export default async function sendTimedPushes(request: Request): Promise<Response> {
  if (!(await isOwnCall(request))) return refuse(403, 'Это делает только сервер')
  const { now: asked } = await readJson(request)
  const now = asked ? new Date(text(asked)) : new Date()
  if (Number.isNaN(now.getTime())) return refuse(400, 'Не указано время')
  const sent = await sendDue(now)
  const taken = serviceClient().from('sent_timed_pushes').update({ is_being_sent: false })
  if (sent) await taken.eq('taken_at', now.toISOString()).throwOnError()
  return reply({ sent })
}

/** Sends what is due, a part at a time, and says how much it was. No part waits for push services that are slow with another. */
async function sendDue(now: Date): Promise<number> {
  const due = await takeDue(now)
  if (!due.length) return 0
  const parcels = await Promise.all(
    due.map((push) => (push.event === 'tournament_reminder' ? remind(push, now) : invite(push, now))),
  )
  const [later] = await Promise.all([sendDue(now), pushPeople(parcels)])
  return due.length + later
}

/** What is said of a tournament that is ahead is no longer true once it has begun. */
const secondsUntil = (start: string, now: Date) =>
  Math.max(0, Math.round((Date.parse(start) - now.getTime()) / 1000))

function remind({ tournament: { id, name, start_time, club } }: Due, now: Date): Parcel {
  // To five minutes: it may be sent late, and nobody says «через 59 минут».
  const minutes = Math.max(5, Math.round((Date.parse(start_time) - now.getTime()) / 300_000) * 5)
  const about = { tournamentId: id, tournamentName: name }
  return {
    ...toHead(club, { event: 'tournament_reminder', ...about, minutes }),
    seconds: secondsUntil(start_time, now),
  }
}

async function invite(
  { tournament: { id, name, start_time, time_zone, club } }: Due,
  now: Date,
): Promise<Parcel> {
  const about = { tournamentId: id, tournamentName: name, startTime: start_time, timeZone: time_zone }
  return {
    ...toPlayers(club, await readMembers(club.id), { event: 'tournament_gameday', ...about }),
    club: { id: club.id, client: serviceClient() },
    seconds: secondsUntil(start_time, now),
  }
}
