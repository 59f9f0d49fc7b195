import { useQuery } from '@tanstack/react-query'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { knownZone, MOSCOW } from '@/ui/text/place-time.ts'
import { bigBlindToPlay } from './levels/levels.ts'
import { getPaidPlacesCount } from './prizes/payouts.ts'

export type BlindLevel = Tables<'blind_levels'>

export const blindLevelsKey = (tournamentId = '') => ['tournament', tournamentId, 'levels']

export const readBlindLevels = (tournamentId: string) =>
  unwrap(backendClient.from('blind_levels').select('*').eq('tournament_id', tournamentId).order('level'))

/** A tournament's levels in playing order. */
export function useBlindLevels(tournamentId: string | undefined) {
  return useLiveQuery<BlindLevel[]>({
    queryKey: blindLevelsKey(tournamentId),
    queryFn: () => readBlindLevels(tournamentId ?? ''),
    enabled: Boolean(tournamentId),
    follows: `tournament:${tournamentId}:levels`,
  })
}

/** The big blind by which stacks are measured now. */
export function useBigBlindToPlay({
  id,
  current_level,
  current_big_blind,
}: Pick<Tables<'tournaments'>, 'id' | 'current_level' | 'current_big_blind'>) {
  const { data: levels = [] } = useBlindLevels(id)
  return bigBlindToPlay(levels, current_level) ?? current_big_blind
}

export type StructureTemplate = Tables<'blind_structure_templates'>

export const structureTemplatesKey = ['structure-templates']

/** The structures of a club, of the platform (null), or all that the caller may read (undefined). */
export function useStructureTemplates(clubId: string | null | undefined) {
  return useQuery({
    // In a key undefined would be the same as null.
    queryKey: [...structureTemplatesKey, clubId === undefined ? 'all' : clubId],
    queryFn: () => {
      const all = backendClient.from('blind_structure_templates').select('*')
      const offered = clubId === undefined ? all : all.filter('clan_id', clubId ? 'eq' : 'is', clubId)
      return unwrap(offered.order('is_default', { ascending: false }).order('name'))
    },
  })
}

export type TournamentTemplate = Tables<'tournament_templates'>

export const tournamentTemplatesKey = ['tournament-templates']

/** The templates of a club or, without one, of the platform; the newest first. */
export function useTournamentTemplates(clubId: string | null) {
  return useQuery({
    queryKey: [...tournamentTemplatesKey, clubId],
    queryFn: () =>
      unwrap(
        backendClient
          .from('tournament_templates')
          .select('*')
          .filter('clan_id', clubId ? 'eq' : 'is', clubId)
          .order('created_at', { ascending: false }),
      ),
  })
}

export async function readPrizes(tournamentId: string) {
  const [tournament, registrations, payouts] = await Promise.all([
    unwrap(backendClient.from('tournaments').select('*').eq('id', tournamentId).single()),
    readAllRows(() =>
      backendClient
        .from('tournament_registrations')
        .select(
          'status, seat_number, reentries, additional_sets, rebuys, addons, ticket_id, earlier_terms, final_position',
        )
        .eq('tournament_id', tournamentId)
        .order('id'),
    ),
    unwrap(
      backendClient.from('tournament_payouts').select('*').eq('tournament_id', tournamentId).order('place'),
    ),
  ])
  return { tournament, registrations, payouts }
}

export type PrizeData = Awaited<ReturnType<typeof readPrizes>>

export const prizesKey = (tournamentId: string) => ['tournament', tournamentId, 'prizes']

/** All that a tournament's prizes depend on: its fees, its entries and the stored payout table. */
export function usePrizes(tournamentId: string) {
  return useLiveQuery<PrizeData>({
    queryKey: prizesKey(tournamentId),
    queryFn: () => readPrizes(tournamentId),
    follows: [
      `tournament:${tournamentId}:record`,
      `tournament:${tournamentId}:payouts`,
      `tournament:${tournamentId}:entries`,
    ],
  })
}

/** How many places are paid: those of a table made by hand, else the usual number for everybody who plays. */
export function usePaidPlaces(tournamentId: string, players: number): number {
  const { data: places = 0 } = useLiveQuery<number>({
    queryKey: ['tournament', tournamentId, 'paid places'],
    queryFn: async () => {
      const { count, error } = await backendClient
        .from('tournament_payouts')
        .select('place', { count: 'exact', head: true })
        .eq('tournament_id', tournamentId)
      if (error) throw error
      return count ?? 0
    },
    follows: `tournament:${tournamentId}:payouts`,
  })
  return places || getPaidPlacesCount(players)
}

/** By whose clock the club's latest tournament is played, or the platform's; null before there is one. */
export const useUsualZone = (clubId: string | null) =>
  useQuery({
    queryKey: ['usual-zone', clubId],
    async queryFn() {
      const own = backendClient
        .from('tournaments')
        .select('time_zone')
        .filter('clan_id', clubId ? 'eq' : 'is', clubId)
      const [latest] = await unwrap(own.order('created_at', { ascending: false }).limit(1))
      return latest ? knownZone(latest.time_zone ?? MOSCOW) : null
    },
  })
