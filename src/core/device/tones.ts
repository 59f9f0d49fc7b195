import { createLogger } from '../logger.ts'

const log = createLogger('Tones')

/** A sine tone. */
export interface Tone {
  /** Hertz. */
  frequency: number
  /** Milliseconds after the sequence begins. */
  start: number
  /** Milliseconds. */
  length: number
  /** The loudest gain, 0 to 1. */
  gain: number
  /** 'swell' rises for 10 ms and falls evenly to silence; 'strike' begins loud and fades like a bell, to 0.01. */
  shape: 'swell' | 'strike'
}

let output: AudioContext | undefined

function play(context: AudioContext, { frequency, start, length, gain, shape }: Tone) {
  const from = context.currentTime + start / 1000
  const to = from + length / 1000
  const volume = context.createGain()
  if (shape === 'swell') {
    volume.gain.setValueAtTime(0, from)
    volume.gain.linearRampToValueAtTime(gain, from + 0.01)
    volume.gain.linearRampToValueAtTime(0, to)
  } else {
    volume.gain.setValueAtTime(gain, from)
    volume.gain.exponentialRampToValueAtTime(0.01, to)
  }
  const oscillator = context.createOscillator()
  oscillator.frequency.value = frequency
  oscillator.connect(volume).connect(context.destination)
  oscillator.start(from)
  oscillator.stop(to)
}

export function playTones(tones: readonly Tone[]) {
  // Until the first touch the browser would save the tones up and play them all at once.
  if (!tones.length || navigator.userActivation?.hasBeenActive === false) return
  try {
    output ??= new AudioContext()
    if (output.state !== 'running') output.resume()
    for (const tone of tones) play(output, tone)
  } catch (error) {
    log.warn('Web Audio API not supported:', error)
  }
}
