import { clubsOf, countEntrants } from '@/tournament/schedule/filters/filters.ts'

interface Listed<Club> {
  club: Club | null
  counts: { entries: number }
}

/** The clubs of a schedule in the order in which they appear, with what each of them brings to it. */
export function findOrganizers<Club extends { id: string }>(tournaments: readonly Listed<Club>[]) {
  const organizers = clubsOf(tournaments).map((club) => {
    const own = tournaments.filter((one) => one.club?.id === club.id)
    return { club, tournaments: own.length, players: countEntrants(own) }
  })
  const most = Math.max(...organizers.map(({ tournaments }) => tournaments))
  return organizers.map((one) => ({ ...one, share: (100 * one.tournaments) / most }))
}

export type Organizer<Club extends { id: string }> = ReturnType<typeof findOrganizers<Club>>[number]
