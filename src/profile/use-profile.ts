import { useSite } from '@/core/site/site.ts'
import type { Player } from '@/player/own-player.ts'
import { getStatusProgress, resolvePlayerStatus, statusStatsOf } from '@/player/ranks/player-statuses.ts'
import { useStanding } from '@/player/standing.ts'
import { useNameClub } from '@/tournament/schedule/name-club.ts'
import { useOwnEntries } from '@/tournament/schedule/own-entries.ts'
import { findPlaying } from '@/tournament/schedule/own-places.ts'
import { buildAchievements } from './achievements.ts'
import { getWinRate } from './history/form.ts'
import { usePlayerHistory } from './queries.ts'

/**
 * Everything that a profile shows of a player, read once for whichever arrangement shows it: over all clubs, or
 * what he is and does in one.
 */
export function useProfile(person: Player, clubId?: string) {
  const standing = useStanding(person, clubId)
  const history = usePlayerHistory(person.id, { clubId })
  const { entries, unheard, rating, queries } = useOwnEntries(person.id, clubId)
  const { club } = useSite()
  const nameClub = useNameClub(entries)
  const readings = [history, ...queries]
  const player = standing ?? { ...person, rating: 'earned' as const }
  const stats = statusStatsOf(player)
  const { rank, isManual } = resolvePlayerStatus(stats, player.manual_rank)
  const { current, next, progress } = getStatusProgress(stats)
  return {
    clubId,
    player,
    stats,
    winRate: getWinRate(stats),
    rank,
    isManual,
    /** What the figures alone are worth. */
    earned: current,
    next,
    /** On the way to the next rank, in per cent. */
    progress,
    results: history.data?.results ?? [],
    summary: history.data?.summary,
    /** His place among all players. */
    place: history.data?.summary.globalRank,
    achievements: history.data && buildAchievements(player, history.data.summary),
    /** Missing when they could not be read: he may well have entered somewhere. */
    entries,
    /** On a club's own site his table there comes first. */
    playing:
      findPlaying(entries?.filter(({ tournament }) => tournament.clan_id === club?.id) ?? []) ??
      findPlaying(entries ?? []),
    nameClub,
    unheard,
    /** Clubs that he hasn't heard either, and that only have games or a rating of his. */
    ratingClubs: rating,
    /** Neither read nor failed yet. */
    isWaiting: !standing || readings.some((query) => query.isLoading && !query.failureCount),
    hasFailed: readings.some((query) => query.isError),
    retry: () => Promise.all(readings.filter((query) => query.isError).map((query) => query.refetch())),
  }
}

export type Profile = ReturnType<typeof useProfile>
