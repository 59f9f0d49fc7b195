import { useOwnStanding } from '@/player/leaderboard/own-standing.ts'
import { PlayerStatsCard } from '@/player/ranks/PlayerStatsCard.tsx'
import type { ClubAppScope } from './scope.ts'

/** The player at a glance, as the club knows him; a press opens his profile. */
export function OwnCard({ club, openTab }: ClubAppScope) {
  const own = useOwnStanding(club?.id)
  return own !== null && <PlayerStatsCard playerStats={own} onClick={() => openTab.open('profile')} />
}
