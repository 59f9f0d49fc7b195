import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { PUBLIC_PLAYER_COLUMNS } from '@/core/session/player-record.ts'
import type { EXPORTED } from './export-file.ts'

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
    readAllRows<unknown>(() => {
      if (!clubId) return backendClient.from('players').select(PUBLIC_PLAYER_COLUMNS).order('id')
      const members = backendClient.from('players').select(`${PUBLIC_PLAYER_COLUMNS}, clan_members!inner()`)
      return members.eq('clan_members.clan_id', clubId).order('id')
    }),
    readAllRows<unknown>(below('tournament_registrations')),
    readAllRows<unknown>(below('blind_levels')),
    readAllRows<unknown>(below('game_results')),
  ])
  return { tournaments, players, registrations, blindLevels, gameResults }
}
