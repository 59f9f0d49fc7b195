/*
 * Plays the tones that timerAlert picks for each new currentTime of the clock, for as long as isOn
 * holds.
 */
import { useEffect } from 'react'
import { playTones, useSounds } from '@/core/device/tones.ts'
import type { RunningClock } from './engine/tournament-clock.ts'
import { timerAlert } from './sounds.ts'

/** Beeps as a level runs out. */
export function useTimerSounds(clock: RunningClock, isOn: boolean) {
  useSounds(isOn)
  useEffect(() => {
    if (!isOn) return
    let heard: number | undefined
    const listen = () => {
      const { currentTime } = clock.getState()
      // A clock change that leaves currentTime as it was stays silent, or its tones would repeat.
      if (currentTime !== heard) playTones(timerAlert(currentTime))
      heard = currentTime
    }
    listen()
    return clock.watch(listen)
  }, [clock, isOn])
}
