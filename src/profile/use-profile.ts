import type { ReactNode } from 'react'
import type { Player } from '@/player/own-player.ts'
import { getStatusProgress, resolvePlayerStatus, statusStatsOf } from '@/player/ranks/player-statuses.ts'
import { findPlaying } from '@/tournament/schedule/own-places.ts'
import {
  type PlayerRegistration,
  usePlayerRegistrations,
} from '@/tournament/schedule/player-registrations.ts'
import { buildAchievements } from './achievements.ts'
import { getWinRate } from './form.ts'
import { type ProfileResult, usePlayerHistory } from './queries.ts'
import { tellRatings } from './rating-history.ts'

/** Everything that a profile shows of a player, read once for whichever arrangement shows it. */
export function useProfile(player: Player) {
  const history = usePlayerHistory(player.id)
  const entries = usePlayerRegistrations(player.id)
  const stats = statusStatsOf(player)
  const { rank, isManual } = resolvePlayerStatus(stats, player.manual_rank)
  const { next, progress } = getStatusProgress(stats)
  return {
    player,
    stats,
    winRate: getWinRate(stats),
    rank,
    isManual,
    next,
    /** On the way to the next rank, in per cent. */
    progress,
    results: tellRatings(history.data?.results ?? [], stats.rating),
    summary: history.data?.summary,
    achievements: history.data && buildAchievements(player, history.data.summary),
    /** Missing when they could not be read: he may well have entered somewhere. */
    registrations: entries.data,
    playing: findPlaying(entries.data ?? []),
    /** Neither read nor failed yet. */
    isWaiting: [history, entries].some((query) => query.isLoading && !query.failureCount),
    hasFailed: history.isError || entries.isError,
    retry: () =>
      Promise.all([history, entries].filter((query) => query.isError).map((query) => query.refetch())),
  }
}

export type Profile = ReturnType<typeof useProfile>

export const PROFILE_HEAD = { pageSlug: 'profile', defaultTitle: 'Мой профиль | Tavrello' }

/** What an arrangement shows, and what the page around it opens. */
export interface ProfileArrangementProps {
  profile: Profile
  /** Above everything, when something is wrong. */
  notice: ReactNode
  onChooseAvatar: () => void
  onOpenLobby: (registration: PlayerRegistration) => void
  onOpenResult: (result: ProfileResult) => void
}
