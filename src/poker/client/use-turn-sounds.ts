/*
 * Plays a sound when the turn becomes the player's, then sets timers for the cues before its end,
 * reckoned by the backend's clock.
 */
import { useEffect } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import type { PokerSounds } from '../table-kit/sounds.ts'
import { TIMER_CONFIG, type Turn } from '../table-kit/turn-timer/turn.ts'

/** One's own turn can be heard: that it begins, and that it ends soon. */
export function useTurnSounds(sounds: PokerSounds, isMyTurn: boolean, turn: Turn | null) {
  useEffect(() => {
    if (isMyTurn) sounds.playMyTurn()
  }, [sounds, isMyTurn])

  useEffect(() => {
    if (!isMyTurn || !turn) return
    const cues = [
      [TIMER_CONFIG.WARNING_SECONDS, sounds.playTimerWarning],
      [TIMER_CONFIG.CRITICAL_SECONDS, sounds.playTimerCritical],
      [0, sounds.playTimerExpired],
    ] as const
    // A cue whose moment has passed is dropped, not played late: 10 seconds before an end only 8
    // seconds away gives -2000 ms.
    const timers = cues
      .map(([secondsLeft, play]) => [turn.endsAt - backendNow() - secondsLeft * 1000, play] as const)
      .filter(([wait]) => wait > 0)
      .map(([wait, play]) => setTimeout(play, wait))
    return () => timers.forEach(clearTimeout)
  }, [sounds, isMyTurn, turn])
}
