import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type AuditEntry, buildAuditLog } from './audit-log.ts'

const MOST_TOURNAMENTS = 50
const MOST_ROWS = 100
const PERSON = 'player:players(id, name, avatar_url)'

async function readCorrections(clubId: string) {
  const rows = await unwrap(backendClient.rpc('get_rating_corrections', { p_clan_id: clubId }))
  return rows.map(({ player_id, player_name, avatar_url, ...row }) => ({
    id: row.id,
    created_at: row.created_at,
    rating_before: row.rating_before ?? 0,
    rating_after: row.rating_after ?? 0,
    reason: row.reason ?? '',
    corrected_by: row.corrected_by,
    player: { id: player_id ?? '', name: player_name ?? 'Игрок', avatar_url },
  }))
}

async function readAuditLog(clubId: string): Promise<AuditEntry[]> {
  const [tournaments, corrections] = await Promise.all([
    unwrap(
      backendClient
        .from('tournaments')
        .select('id, name, status, created_at, started_at, finished_at')
        .eq('clan_id', clubId)
        .order('created_at', { ascending: false })
        .limit(MOST_TOURNAMENTS),
    ),
    readCorrections(clubId),
  ])
  const ids = tournaments.map(({ id }) => id)
  if (!ids.length) return buildAuditLog({ tournaments, registrations: [], results: [], corrections })
  const [registrations, results] = await Promise.all([
    unwrap(
      backendClient
        .from('tournament_registrations')
        .select(`id, tournament_id, created_at, ${PERSON}`)
        .in('tournament_id', ids)
        .order('created_at', { ascending: false })
        .limit(MOST_ROWS),
    ),
    unwrap(
      backendClient
        .from('game_results')
        .select(`id, tournament_id, created_at, position, elo_change, ${PERSON}`)
        .in('tournament_id', ids)
        .order('created_at', { ascending: false })
        .limit(MOST_ROWS),
    ),
  ])
  return buildAuditLog({ tournaments, registrations, results, corrections })
}

/** What has happened in a club lately, put together from its records. */
export const useAuditLog = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club-audit-log', clubId],
    queryFn: () => readAuditLog(clubId),
    follows: [`club:${clubId}:tournaments`, `club:${clubId}:rating`],
    gatherMs: 2000,
  })
