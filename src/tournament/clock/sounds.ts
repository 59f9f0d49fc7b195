import type { Tone } from '@/core/device/tones.ts'

const soundOptions = [
  { id: 'beep', name: 'Простой сигнал', frequency: 800, length: 200 },
  { id: 'bell', name: 'Колокольчик', frequency: 1000, length: 300 },
  { id: 'chime', name: 'Звон', frequency: 600, length: 400 },
] as const

const BEEP_STEP_MS = 250

/** The chosen sound so many times over; an unknown choice gives the plain beep. */
export function beeps(count: number, selectedSound: string, volume: number): Tone[] {
  const { frequency, length } = soundOptions.find(({ id }) => id === selectedSound) ?? soundOptions[0]
  return Array.from({ length: count }, (_, index) => ({
    frequency,
    start: index * BEEP_STEP_MS,
    length,
    gain: volume * 0.3,
    shape: 'swell',
  }))
}

/** Beeps of the overview as a level runs out; 0 for the seconds without any. */
export function countAlertBeeps(secondsLeft: number): number {
  if (secondsLeft === 120) return 1
  if (secondsLeft === 60) return 2
  return secondsLeft >= 1 && secondsLeft <= 5 ? 5 : 0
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
