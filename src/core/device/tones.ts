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

/** Undefined until somebody has touched the page: the browser would save the sounds up and play them all at once. */
function openOutput(): AudioContext | undefined {
  if (navigator.userActivation?.hasBeenActive === false) return undefined
  output ??= new AudioContext()
  if (output.state !== 'running') output.resume().catch(() => {})
  return output
}

/** Some phones open it in answer to a touch only; called from there, sounds may come by themselves later. */
export function wakeSounds() {
  try {
    openOutput()
  } catch {
    // The first sound that is to be played will fail in the same way, and say so.
  }
}

/**
 * Before the first sound: the browser starts its sound system when it is asked for devices, without stopping the page.
 * With the first tone it would stop it for up to a second.
 */
export async function prepareSounds() {
  await navigator.mediaDevices?.enumerateDevices().catch(() => {})
  wakeSounds()
}

export function playTones(tones: readonly Tone[]) {
  if (!tones.length) return
  try {
    const context = openOutput()
    if (context) for (const tone of tones) play(context, tone)
  } catch (error) {
    log.warn('Web Audio API not supported:', error)
  }
}

const recordings = new Map<string, Promise<AudioBuffer>>()

async function fetchRecording(file: string): Promise<AudioBuffer> {
  const answer = await fetch(file)
  if (!answer.ok) throw new Error(`${file}: ${answer.status}`)
  // Decoding needs no open output.
  return new OfflineAudioContext(1, 1, 44_100).decodeAudioData(await answer.arrayBuffer())
}

/** Fetched and decoded once, so that it sounds at once when it is played. */
export function loadRecording(file: string): Promise<AudioBuffer> {
  const known = recordings.get(file)
  if (known) return known
  const recording = fetchRecording(file)
  recordings.set(file, recording)
  recording.catch(() => recordings.delete(file))
  return recording
}

interface Playing {
  /** 1 is as loud as it was recorded. */
  volume: number
  /** 2 is twice as fast, and higher. */
  rate?: number
}

/** What comes later than this after what it belongs to would only puzzle. */
const LATE_MS = 1000

/** Plays over whatever sounds already. */
export async function playRecording(file: string, { volume, rate = 1 }: Playing) {
  try {
    const context = openOutput()
    if (!context) return
    const askedAt = performance.now()
    const source = context.createBufferSource()
    source.buffer = await loadRecording(file)
    if (performance.now() - askedAt > LATE_MS) return
    source.playbackRate.value = rate
    const loudness = context.createGain()
    loudness.gain.value = volume
    source.connect(loudness).connect(context.destination)
    source.start()
  } catch (error) {
    log.warn('Audio not available:', error)
  }
}
