import { usePublicClubs } from '@/club/public-clubs.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { buildHomeClubSummaries } from './club-summaries.ts'

/** The city's clubs, each with up to `most` of its next tournaments. */
export function useHomeClubs(most: number) {
  const query = usePublicClubs()
  const { data: tournaments = [] } = useTournaments()
  return { query, clubs: buildHomeClubSummaries(query.data ?? [], tournaments, most) }
}

export type HomeClub = ReturnType<typeof useHomeClubs>['clubs'][number]
