import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { EXPORTED } from './export-file.ts'

/** All that may be read of a player's own record; contacts stand elsewhere, each for those entitled to it. */
const PLAYER_COLUMNS =
  'id, name, avatar_url, elo_rating, games_played, wins, manual_rank, bot_kind, user_id, auth_id, created_at, updated_at'

/** Everybody or a club's members, with the contacts that the caller may see. */
async function readPlayers(clubId?: string) {
  const [players, contacts] = await Promise.all([
    readAllRows<{ id: string }>(() => {
      if (!clubId) return backendClient.from('players').select(PLAYER_COLUMNS).order('id')
      const members = backendClient.from('players').select(`${PLAYER_COLUMNS}, clan_members!inner()`)
      return members.eq('clan_members.clan_id', clubId).order('id')
    }),
    readAllRows(() => backendClient.from('player_contacts').select('*').order('id')),
  ])
  const contactsOf = new Map(contacts.map((known) => [known.id, known]))
  return players.map((player) => ({ ...player, ...contactsOf.get(player.id) }))
}

/** Everything about the tournaments of a club, or of all clubs. Fails as a whole when a part can't be read. */
export async function readExport(clubId?: string): Promise<Record<keyof typeof EXPORTED, unknown[]>> {
  const below = (table: 'tournament_registrations' | 'blind_levels' | 'game_results') => () => {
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
    readAllRows<unknown>(below('game_results')),
  ])
  return { tournaments, players, registrations, blindLevels, gameResults }
}
