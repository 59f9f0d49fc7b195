import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { type AuditEntry, type AuditPeriod, buildAuditLog, startOfPeriod } from './audit-log.ts'

const PERSON = 'player:players(id, name, avatar_url)'

const readTournaments = (clubId: string) =>
  readAllRows(() =>
    backendClient
      .from('tournaments')
      .select('id, name, status, created_at, started_at, finished_at')
      .eq('clan_id', clubId)
      .order('created_at', { ascending: false })
      .order('id'),
  )

const readEntries = (clubId: string, since: string) =>
  readAllRows(() =>
    backendClient
      .from('tournament_registrations')
      .select(`id, tournament_id, created_at, ${PERSON}, tournament:tournaments!inner()`)
      .eq('tournament.clan_id', clubId)
      .gte('created_at', since)
      .order('created_at', { ascending: false })
      .order('id'),
  )

const readResults = (clubId: string, since: string) =>
  readAllRows(() =>
    backendClient
      .from('game_results')
      .select(`id, tournament_id, created_at, position, elo_change, ${PERSON}`)
      .eq('clan_id', clubId)
      .gte('created_at', since)
      .order('created_at', { ascending: false })
      .order('id'),
  )

async function readCorrections(clubId: string, since: string) {
  const rows = await readAllRows(() =>
    backendClient.rpc('get_rating_corrections', { p_clan_id: clubId, p_since: since }),
  )
  return rows.map(({ player_id, player_name, avatar_url, ...row }) => ({
    ...row,
    rating_before: row.rating_before ?? 0,
    rating_after: row.rating_after ?? 0,
    player: { id: player_id ?? '', name: player_name ?? 'Игрок', avatar_url },
  }))
}

async function readAuditLog(clubId: string, since: string): Promise<AuditEntry[]> {
  const [tournaments, registrations, results, corrections] = await Promise.all([
    readTournaments(clubId),
    readEntries(clubId, since),
    readResults(clubId, since),
    readCorrections(clubId, since),
  ])
  return buildAuditLog({ tournaments, registrations, results, corrections })
}

/** What has happened in a club since the period began, put together from its records. */
export function useAuditLog(clubId: string, period: AuditPeriod) {
  const since = startOfPeriod(period, new Date()).toISOString()
  return useLiveQuery({
    queryKey: ['club-audit-log', clubId, since],
    queryFn: () => readAuditLog(clubId, since),
    follows: [`club:${clubId}:tournaments`, `club:${clubId}:rating`],
    // Each time the whole period is read.
    gatherMs: 10_000,
  })
}
