import { readAllRows } from '../../src/core/backend/all-rows.ts'
import { type Client, serviceClient } from './shared/client.ts'
import { postInClubChannel, toPlainText } from './shared/club-channel.ts'
import { needDirector } from './shared/directors.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/** Posts who is registered for a tournament in the channel of its club. */
export default async function postTournamentRegistrations(request: Request): Promise<Response> {
  const tournamentId = text((await readJson(request)).tournament_id)
  if (!tournamentId) return refuse(400, 'Не указан турнир')
  const caller = await needDirector(request, tournamentId)
  if (caller instanceof Response) return caller

  const service = serviceClient()
  const { name, start_time, clan_id, names } = await readField(service, tournamentId)
  if (!names.length) return refuse(400, 'Нет зарегистрированных участников')
  const when = new Date(start_time).toLocaleString('ru-RU', {
    timeZone: 'Europe/Moscow',
    day: 'numeric',
    month: 'long',
    hour: '2-digit',
    minute: '2-digit',
  })
  const lines = [
    `♠️ <b>${toPlainText(name)}</b>`,
    when,
    '',
    `Участники (${names.length}):`,
    ...names.map((player, index) => `${index + 1}. ${toPlainText(player)}`),
  ]
  const error = await postInClubChannel(service, clan_id, lines)
  return error ? refuse(400, error) : reply({ success: true, registered_count: names.length })
}

async function readField(service: Client, tournamentId: string) {
  const [tournament, entries] = await Promise.all([
    service.from('tournaments').select('name, start_time, clan_id').eq('id', tournamentId).single(),
    readAllRows(() =>
      service
        .from('tournament_registrations')
        .select('player:players(name)')
        .eq('tournament_id', tournamentId)
        .in('status', ['registered', 'confirmed', 'playing'])
        .order('created_at')
        .order('id'),
    ),
  ])
  if (tournament.error) throw tournament.error
  return { ...tournament.data, names: entries.map(({ player }) => player.name) }
}
