/*
 * Builds the text of a tournament's results and posts it in a channel. Four reads run together,
 * and points and knockouts are then matched to the finishers by player id, so a finisher who has
 * neither can still get a line. The list keeps those with points or a medal and sums up the others
 * in a closing line.
 */
import { readAllRows } from '../../../../src/core/backend/all-rows.ts'
import { unwrap } from '../../../../src/core/writing/write.ts'
import { countBounties, describeKnockouts } from '../../../../src/tournament/results/bounties.ts'
import { counted, formatSigned, PLAYERS } from '../../../../src/ui/text/format.ts'
import { tellStartDate } from '../../../../src/ui/text/place-time.ts'
import type { Client } from '../client.ts'
import { postInClubChannel, toPlainText } from './club-channel.ts'

/**
 * Place 1 takes index 0, and place 4 finds nothing here and is written as "4.". The length also
 * decides how many places are listed even without points.
 */
const MEDALS = ['🥇', '🥈', '🥉']

/** Posts a tournament's results in the channel of its club, or in the one named. Gives the reason when it can't. */
export async function postResults(
  service: Client,
  tournamentId: string,
  channel = '',
): Promise<string | null> {
  const tournament = await readFinishers(service, tournamentId)
  const { finishers } = tournament
  if (!finishers.length) return 'Нет результатов для публикации'
  const bounties = countBounties(tournament, tournament.knockouts, [])
  // Until points are counted they are all 0, so only places 1 to 3 remain: of 20 finishers, 3 are
  // shown and 17 go into `rest`. A loss of points counts as points, too.
  const shown = finishers.filter(({ place, points }) => points || place <= MEDALS.length)
  const rest = finishers.length - shown.length
  const lines = [
    `🏆 <b>${toPlainText(tournament.name)}</b>`,
    `${tellStartDate(tournament)} · ${counted(finishers.length, PLAYERS)}`,
    '',
    ...shown.map(({ player_id, name, place, points }) => {
      const won = bounties.get(player_id)
      const parts = [
        `${MEDALS[place - 1] ?? `${place}.`} ${toPlainText(name)}`,
        points && `<b>${formatSigned(points)} RPS</b>`,
        won && describeKnockouts(won),
      ]
      // Zero points and missing knockouts leave a 0 or undefined among the parts, which must not
      // reach the text.
      return parts.filter(Boolean).join('  ')
    }),
    ...(rest ? ['', `И ещё ${counted(rest, PLAYERS)}`] : []),
  ]
  const post = { clan_id: tournament.clan_id, tournament_id: tournamentId, kind: 'results' } as const
  return postInClubChannel(service, post, lines, channel)
}

/** Everybody with a place, the winner first; points where they have been counted already. */
async function readFinishers(service: Client, tournamentId: string) {
  // The condition on final_position drops whoever has no place yet, so an unfinished tournament
  // may give no finishers at all, and postResults then stops with its reason.
  const [tournament, knockouts, results, entries] = await Promise.all([
    unwrap(
      service
        .from('tournaments')
        .select('name, start_time, started_at, time_zone, clan_id, tournament_format')
        .eq('id', tournamentId)
        .single(),
    ),
    readAllRows(() =>
      service
        .from('knockouts')
        .select('eliminator_id, bounty_rps')
        .eq('tournament_id', tournamentId)
        .order('id'),
    ),
    readAllRows(() =>
      service
        .from('game_results')
        .select('player_id, elo_change')
        .eq('tournament_id', tournamentId)
        .order('id'),
    ),
    readAllRows(() =>
      service
        .from('tournament_registrations')
        .select('player_id, place:final_position, player:players(name)')
        .eq('tournament_id', tournamentId)
        .gt('final_position', 0)
        .order('final_position')
        .order('id'),
    ),
  ])
  // A result whose change is still null counts as 0, just like a player without a result, so both
  // look alike further on.
  const points = new Map(results.map((result) => [result.player_id, result.elo_change ?? 0]))
  const finishers = entries.map(({ player_id, place, player }) => ({
    player_id,
    name: player.name,
    place: Number(place),
    points: points.get(player_id) ?? 0,
  }))
  return { ...tournament, knockouts, finishers }
}
