import { useEffect } from 'react'
import { createLogger } from '../logger.ts'
import { pause } from '../pause.ts'
import { startStopwatch } from './clocks.ts'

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

/** What comes later than this after what it belongs to would only puzzle. */
const LATE_MS = 1000

/** Undefined until somebody has touched the page: sounds that wait for it would all be played at once. */
async function openOutput(): Promise<AudioContext | undefined> {
  if (navigator.userActivation?.hasBeenActive === false) return undefined
  const waited = startStopwatch()
  output ??= new AudioContext()
  if (output.state !== 'running') await output.resume()
  return waited() < LATE_MS ? output : undefined
}

/** Safari opens it in answer to a touch only; from then on sounds may come by themselves. */
const wake = () =>
  openOutput().catch(() => {
    // The first sound that is to be played will fail in the same way, and say so.
  })

/**
 * Before the first sound: the browser starts its sound system when it is asked for devices, without stopping the page.
 * With the first tone it would stop it for up to a second.
 */
async function prepare() {
  await navigator.mediaDevices?.enumerateDevices().catch(() => {})
  wake()
}

const TOUCHES = ['click', 'touchend', 'keydown'] as const

/** For whatever may sound by itself: each touch wakes the output, which a call to the phone closes again. */
export function useSounds(isOn = true) {
  useEffect(() => {
    if (!isOn) return
    prepare()
    for (const touch of TOUCHES) window.addEventListener(touch, wake, true)
    return () => {
      for (const touch of TOUCHES) window.removeEventListener(touch, wake, true)
    }
  }, [isOn])
}

export async function playTones(tones: readonly Tone[]) {
  if (!tones.length) return
  try {
    const context = await openOutput()
    if (context) for (const tone of tones) play(context, tone)
  } catch (error) {
    log.warn('Web Audio API not supported:', error)
  }
}

const recordings = new Map<string, Promise<AudioBuffer>>()

/** Needs no open output. */
const decode = (recording: ArrayBuffer) => new OfflineAudioContext(1, 1, 44_100).decodeAudioData(recording)

async function fetchRecording(file: string): Promise<AudioBuffer> {
  const answer = await fetch(file)
  if (!answer.ok) throw new Error(`${file}: ${answer.status}`)
  return decode(await answer.arrayBuffer())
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

function start(context: AudioContext, recording: AudioBuffer, { volume, rate = 1 }: Playing) {
  const source = context.createBufferSource()
  source.buffer = recording
  source.playbackRate.value = rate
  const loudness = context.createGain()
  loudness.gain.value = volume
  source.connect(loudness).connect(context.destination)
  source.start()
  return source
}

/** Plays over whatever sounds already. */
export async function playRecording(file: string, playing: Playing) {
  try {
    const waited = startStopwatch()
    const context = await openOutput()
    if (!context) return
    const recording = await loadRecording(file)
    if (waited() < LATE_MS) start(context, recording, playing)
  } catch (error) {
    log.warn('Audio not available:', error)
  }
}

/** Plays MP3 given as base64. Ends with the sound, or when it is cut off. */
export async function playSpeech(speech: string, volume: number, cut: AbortSignal) {
  const context = await openOutput()
  if (!context) throw new Error('nobody has touched the page')
  const recording = await decode(Uint8Array.from(atob(speech), (sign) => sign.charCodeAt(0)).buffer)
  if (cut.aborted) return
  const source = start(context, recording, { volume })
  // A phone that is called says nothing more, not even that the sound has ended.
  await Promise.race([
    pause(recording.duration * 1000),
    new Promise((end) => cut.addEventListener('abort', end)),
  ])
  source.stop()
}
