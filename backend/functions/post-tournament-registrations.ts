import { type Client, serviceClient } from './shared/client.ts'
import { needDirector } from './shared/directors.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { send } from './shared/send.ts'

/** Telegram refuses longer messages. */
const LONGEST_MESSAGE = 4096

/** Posts who is registered for a tournament in the channel of its club. */
export default async function postTournamentRegistrations(request: Request): Promise<Response> {
  const tournamentId = text((await readJson(request)).tournament_id)
  if (!tournamentId) return refuse(400, 'Не указан турнир')
  const caller = await needDirector(request, tournamentId)
  if (caller instanceof Response) return caller

  const { name, start_time, club, names } = await readField(serviceClient(), tournamentId)
  if (!club?.telegram_channel_id) return refuse(400, 'У клуба турнира не указан канал Telegram')
  if (!names.length) return refuse(400, 'Нет зарегистрированных участников')

  const when = new Date(start_time).toLocaleString('ru-RU', {
    timeZone: 'Europe/Moscow',
    day: 'numeric',
    month: 'long',
    hour: '2-digit',
    minute: '2-digit',
  })
  const lines = [
    `♠️ <b>${escapeHtml(name)}</b>`,
    when,
    '',
    `Участники (${names.length}):`,
    ...names.map((player, index) => `${index + 1}. ${escapeHtml(player)}`),
  ]
  for (const body of fillMessages(lines)) {
    const message = { kind: 'telegram', recipient: club.telegram_channel_id, body } as const
    await send(message, { botToken: club.telegram_bot_token ?? undefined })
  }
  return reply({ success: true, registered_count: names.length })
}

async function readField(service: Client, tournamentId: string) {
  const tournament = await service
    .from('tournaments')
    .select('name, start_time, clan_id')
    .eq('id', tournamentId)
    .single()
  if (tournament.error) throw tournament.error
  const { clan_id, ...about } = tournament.data
  const [secrets, entries] = await Promise.all([
    service
      .from('clan_secrets')
      .select('telegram_channel_id, telegram_bot_token')
      .filter('clan_id', clan_id ? 'eq' : 'is', clan_id)
      .maybeSingle(),
    service
      .from('tournament_registrations')
      .select('player:players(name)')
      .eq('tournament_id', tournamentId)
      .in('status', ['registered', 'confirmed', 'playing'])
      .order('created_at'),
  ])
  if (secrets.error ?? entries.error) throw secrets.error ?? entries.error
  return { ...about, club: secrets.data, names: (entries.data ?? []).map(({ player }) => player.name) }
}

const escapeHtml = (value: string) =>
  value.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** As many lines in each message as it takes. */
function fillMessages(lines: string[]): string[] {
  const messages = ['']
  for (const line of lines) {
    const last = messages.pop() ?? ''
    if (last.length + line.length < LONGEST_MESSAGE) messages.push(last ? `${last}\n${line}` : line)
    else messages.push(last, line)
  }
  return messages
}
