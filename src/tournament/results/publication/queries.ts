import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { EXPORTED } from './export-file.ts'

/** All that may be read of a player's own record; contacts stand elsewhere, each for those entitled to it. */
const PLAYER_COLUMNS =
  'id, name, avatar_url, elo_rating, games_played, wins, manual_rank, bot_kind, user_id, auth_id, created_at, updated_at'

/** How the club's people are found: who belongs to it, has entered there or has a result, also if he has left since. */
const OF_CLUB = [
  ['clan_members!inner()', 'clan_members.clan_id'],
  ['tournament_registrations!inner(tournaments!inner())', 'tournament_registrations.tournaments.clan_id'],
  ['game_results!inner()', 'game_results.clan_id'],
] as const

/** Everybody or a club's people, with the contacts that the caller may see. */
async function readPlayers(clubId?: string) {
  const read = (place?: (typeof OF_CLUB)[number]) =>
    readAllRows<{ id: string }>(() => {
      const players = backendClient.from('players')
      if (!place || !clubId) return players.select(PLAYER_COLUMNS).order('id')
      const [embedded, column] = place
      return players.select(`${PLAYER_COLUMNS}, ${embedded}`).eq(column, clubId).order('id')
    })
  const [contacts, ...found] = await Promise.all([
    readAllRows(() => backendClient.from('player_contacts').select('*').order('id')),
    ...(clubId ? OF_CLUB.map(read) : [read()]),
  ])
  const contactsOf = new Map(contacts.map((known) => [known.id, known]))
  const players = new Map(found.flat().map((player) => [player.id, player]))
  return [...players.values()].map((player) => ({ ...player, ...contactsOf.get(player.id) }))
}

/** Everything about the tournaments of a club, or of all clubs. Fails as a whole when a part can't be read. */
export async function readExport(clubId?: string): Promise<Record<keyof typeof EXPORTED, unknown[]>> {
  const below = (table: 'tournament_registrations' | 'blind_levels') => () => {
    if (!clubId) return backendClient.from(table).select('*').order('id')
    const rows = backendClient.from(table).select('*, tournaments!inner()')
    return rows.eq('tournaments.clan_id', clubId).order('id')
  }
  const [tournaments, players, registrations, blindLevels, gameResults] = await Promise.all([
    readAllRows(() => {
      const rows = backendClient.from('tournaments').select('*').order('id')
      return clubId ? rows.eq('clan_id', clubId) : rows
    }),
    readPlayers(clubId),
    readAllRows<unknown>(below('tournament_registrations')),
    readAllRows<unknown>(below('blind_levels')),
    // They outlive their tournaments.
    readAllRows<unknown>(() => {
      const rows = backendClient.from('game_results').select('*').order('id')
      return clubId ? rows.eq('clan_id', clubId) : rows
    }),
  ])
  return { tournaments, players, registrations, blindLevels, gameResults }
}
