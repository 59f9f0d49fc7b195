import { groupBy } from '@/core/group-by.ts'
import { isLive } from '@/tournament/record/statuses.ts'

interface Club {
  id: string
  name: string
  members: number
  has_played?: boolean | null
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

/** Anybody can announce tournaments by the hundred: where there is room for few, those come first who have held one. */
export const knownFirst = <Shown extends { club: { has_played?: boolean | null } | null }>(
  tournaments: readonly Shown[],
): Shown[] => {
  const isNew = ({ club }: Shown) => Number(club?.has_played === false)
  return tournaments.toSorted((one, other) => isNew(one) - isNew(other))
}

/**
 * The clubs with what they play next, `most` tournaments each. Where play is on right now stands first, then who has
 * most to offer, then the largest; after all of them clubs that have only announced something so far.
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
        Number(other.has_played) - Number(one.has_played) ||
        other.live - one.live ||
        other.upcoming.length - one.upcoming.length ||
        other.members - one.members ||
        one.name.localeCompare(other.name, 'ru'),
    )
}
