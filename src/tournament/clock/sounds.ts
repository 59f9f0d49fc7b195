import type { Tone } from '@/core/device/tones.ts'

const BEEP_STEP_MS = 250

const beeps = (count: number): Tone[] =>
  Array.from({ length: count }, (_, index) => ({
    frequency: 800,
    start: index * BEEP_STEP_MS,
    length: 200,
    gain: 0.21,
    shape: 'swell',
  }))

/** What the overview sounds as a level runs out; nothing for most seconds. */
export function timerAlert(secondsLeft: number): Tone[] {
  if (secondsLeft === 120) return beeps(1)
  if (secondsLeft === 60) return beeps(2)
  return secondsLeft >= 1 && secondsLeft <= 5 ? beeps(5) : []
}

const strike = (frequency: number, start: number, length: number): Tone => ({
  frequency,
  start,
  length,
  gain: 0.3,
  shape: 'strike',
})

/** Cues of the full-window clock by seconds left. Each sounds again once the clock was set back above it. */
export const FULLSCREEN_CUES: Record<number, Tone[]> = {
  120: [strike(800, 0, 1000)],
  5: [strike(1200, 0, 200), strike(1200, 300, 200), strike(1200, 600, 200)],
}
