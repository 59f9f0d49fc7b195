import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type AuditEntry, buildAuditLog } from './audit-log.ts'

const MOST_TOURNAMENTS = 50
const MOST_ROWS = 100
const PERSON = 'player:players(id, name, avatar_url)'

async function readAuditLog(clubId: string): Promise<AuditEntry[]> {
  const tournaments = await unwrap(
    backendClient
      .from('tournaments')
      .select('id, name, status, created_at, started_at, finished_at')
      .eq('clan_id', clubId)
      .order('created_at', { ascending: false })
      .limit(MOST_TOURNAMENTS),
  )
  const ids = tournaments.map(({ id }) => id)
  if (!ids.length) return []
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
  return buildAuditLog({ tournaments, registrations, results })
}

/** What has happened in a club lately, put together from its records. */
export const useAuditLog = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club-audit-log', clubId],
    queryFn: () => readAuditLog(clubId),
    follows: [`club:${clubId}:tournaments`, `club:${clubId}:rating`],
    gatherMs: 2000,
  })
