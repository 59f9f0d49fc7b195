/*
 * Watches the clock and gives each cue when the seconds fall to it.
 */
import { useEffect, useEffectEvent } from 'react'
import { playTones, useSounds } from '@/core/device/tones.ts'
import type { RunningClock } from '../engine/tournament-clock.ts'
import { findComing } from '../levels.ts'
import { FULLSCREEN_CUES } from '../sounds.ts'
import { useVoiceAnnouncements } from '../voice/use-voice-announcements.ts'

const NEXT_LEVEL_SAID_AT = 10

/** Tones, and a word on the next level, as the clock comes down to their seconds. */
export function useLevelCues(
  clock: RunningClock,
  { hasSound, hasVoice }: { hasSound: boolean; hasVoice: boolean },
) {
  const { announceNextLevel, stopAnnouncement } = useVoiceAnnouncements({
    enabled: hasVoice,
    tournamentId: clock.tournamentId,
  })
  useSounds(hasSound)
  // An effect event sees the latest hasSound without restarting the effect, which would forget
  // what was heard.
  const sound = useEffectEvent((seconds: number) => hasSound && playTones(FULLSCREEN_CUES[seconds] ?? []))

  useEffect(() => {
    // Infinity lets the first look count as coming down, so a clock opened exactly at a cue's
    // second gives it.
    let heard = Number.POSITIVE_INFINITY
    const listen = () => {
      const { currentTime, levels, shown } = clock.getState()
      // A change that leaves the time equal or raises it is silent. After a raise from 8 to 68,
      // the cue at 10 can come again.
      const hasComeDown = currentTime < heard
      heard = currentTime
      if (!hasComeDown) return
      sound(currentTime)
      if (currentTime === NEXT_LEVEL_SAID_AT) announceNextLevel(findComing(levels, shown))
    }
    listen()
    return clock.watch(listen)
  }, [clock, announceNextLevel])

  return { stopAnnouncement }
}
