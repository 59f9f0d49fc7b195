import { groupBy } from '@/core/group-by.ts'
import { isLive } from '@/tournament/record/statuses.ts'

interface Club {
  id: string
  name: string
  members: number
}

interface Announced {
  clan_id: string | null
  status: string
}

type HomeClubSummary<Shown extends Club, Tournament extends Announced> = Shown & {
  /** The next ones, what is being played first. */
  upcoming: Tournament[]
  /** How many are being played. */
  live: number
}

/**
 * The clubs with what they play next, `most` tournaments each. Where play is on right now stands first, then who has
 * most to offer, then the largest.
 */
export function buildHomeClubSummaries<Shown extends Club, Tournament extends Announced>(
  clubs: readonly Shown[],
  /** In the order of their starts. */
  tournaments: readonly Tournament[],
  most: number,
): HomeClubSummary<Shown, Tournament>[] {
  const byClub = groupBy(tournaments, ({ clan_id }) => clan_id)
  return clubs
    .map((club) => {
      const own = byClub.get(club.id) ?? []
      return {
        ...club,
        upcoming: own.slice(0, most),
        live: own.filter(({ status }) => isLive(status)).length,
      }
    })
    .sort(
      (one, other) =>
        other.live - one.live ||
        other.upcoming.length - one.upcoming.length ||
        other.members - one.members ||
        one.name.localeCompare(other.name, 'ru'),
    )
}
