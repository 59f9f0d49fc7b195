import { usePublicClubs } from '@/club/public-clubs.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { buildHomeClubSummaries } from './club-summaries.ts'

/** The city's clubs, each with up to `most` of its next tournaments. */
export function useHomeClubs(most: number) {
  const clubs = usePublicClubs()
  const schedule = useTournaments()
  return {
    /** Clubs where a tournament is being played come first, so the list waits for the schedule, too. */
    query: schedule.data ? clubs : schedule,
    clubs: buildHomeClubSummaries(clubs.data ?? [], schedule.data ?? [], most),
  }
}

export type HomeClub = ReturnType<typeof useHomeClubs>['clubs'][number]
