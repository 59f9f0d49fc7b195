import { useEffect } from 'react'
import { playTones } from '@/core/device/tones.ts'
import type { RunningClock } from './engine/tournament-clock.ts'
import { beeps, countAlertBeeps } from './sounds.ts'

const VOLUME = 0.7

const playTimerAlert = (secondsLeft: number) => playTones(beeps(countAlertBeeps(secondsLeft), 'beep', VOLUME))

/** Beeps as a level runs out. */
export function useTimerSounds(clock: RunningClock, isOn: boolean) {
  useEffect(() => {
    if (!isOn) return
    let heard: number | undefined
    const listen = () => {
      const { currentTime } = clock.getState()
      if (currentTime !== heard) playTimerAlert(currentTime)
      heard = currentTime
    }
    listen()
    return clock.watch(listen)
  }, [clock, isOn])
}
