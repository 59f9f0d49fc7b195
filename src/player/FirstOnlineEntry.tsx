import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useOwnPlayer } from './own-player.ts'

/** Hears when somebody who plays nothing online has entered a tournament on another device. */
export default function FirstOnlineEntry() {
  const { refreshProfile } = useAuth()
  const { data: player } = useOwnPlayer()
  useLiveQuery({
    queryKey: ['player', player?.id, 'plays online'],
    enabled: Boolean(player),
    // The profile has just said so.
    initialData: false,
    staleTime: Number.POSITIVE_INFINITY,
    queryFn: () => refreshProfile().then(() => false),
    follows: `player:${player?.id}:online`,
  })
  return null
}
