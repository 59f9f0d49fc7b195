/*
 * Reads a tournament and the names registered for it, turns them into a numbered list in
 * Telegram's HTML and hands that to the poster for club channels. A string that comes back is the
 * reason why there is no post, and a number is the length of the list.
 */
import { readAllRows } from '../../../../src/core/backend/all-rows.ts'
import { unwrap } from '../../../../src/core/writing/write.ts'
import { tellStartMoment } from '../../../../src/ui/text/place-time.ts'
import type { Client } from '../client.ts'
import { postInClubChannel, toPlainText } from './club-channel.ts'

/** Posts who is registered for a tournament in the channel of its club: how many they are, or why it can't. */
export async function postRegistrations(service: Client, tournamentId: string): Promise<number | string> {
  const { name, clan_id, names, ...played } = await readField(service, tournamentId)
  if (!names.length) return 'Нет зарегистрированных участников'
  const lines = [
    `♠️ <b>${toPlainText(name)}</b>`,
    tellStartMoment(played),
    '',
    `Участники (${names.length}):`,
    ...names.map((player, index) => `${index + 1}. ${toPlainText(player)}`),
  ]
  const post = { clan_id, tournament_id: tournamentId, kind: 'registrations' } as const
  // A null from the channel means that nothing stood in the way, so with 12 names the caller gets
  // 12. A reason goes through as it is.
  return (await postInClubChannel(service, post, lines)) ?? names.length
}

async function readField(service: Client, tournamentId: string) {
  // Neither query needs the other, so they run together. Ordering by id as well keeps the
  // numbering stable where two registrations share a moment.
  const [tournament, entries] = await Promise.all([
    unwrap(
      service
        .from('tournaments')
        .select('name, start_time, started_at, time_zone, clan_id')
        .eq('id', tournamentId)
        .single(),
    ),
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
  return { ...tournament, names: entries.map(({ player }) => player.name) }
}
