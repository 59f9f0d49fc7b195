/*
 * Makes three short sounds with the Web Audio API, without any audio files. While sound is enabled
 * an effect holds an `AudioContext` in a ref, and disabling or unmounting closes it. The play
 * functions look into that ref at the moment of the call: with no context they return, and nothing
 * is caught up on later.
 */
import { useEffect, useMemo, useRef } from 'react'

/** Plays it. */
type Sound = (audio: AudioContext, gain: GainNode) => void

/** 0 to 1. */
const VOLUME = 0.2

/**
 * A tenth of a second of white noise, 4800 samples at 48 kHz, with the low frequencies filtered
 * out so that it crackles.
 */
const spark: Sound = (audio, gain) => {
  const noise = audio.createBuffer(1, audio.sampleRate * 0.1, audio.sampleRate)
  const samples = noise.getChannelData(0)
  for (let index = 0; index < samples.length; index++) samples[index] = Math.random() * 2 - 1
  const source = audio.createBufferSource()
  source.buffer = noise
  const filter = audio.createBiquadFilter()
  filter.type = 'highpass'
  filter.frequency.value = 2000
  source.connect(filter).connect(gain)
  gain.gain.setValueAtTime(VOLUME * 0.5, audio.currentTime)
  // An exponential ramp can't end at zero, hence the 0.01.
  gain.gain.exponentialRampToValueAtTime(0.01, audio.currentTime + 0.1)
  source.start()
}

const hum: Sound = (audio, gain) => {
  const source = audio.createOscillator()
  source.frequency.value = 60
  source.connect(gain)
  gain.gain.setValueAtTime(0, audio.currentTime)
  // Linear ramps may touch zero, so the hum swells from silence and fades back into it before the
  // source stops.
  gain.gain.linearRampToValueAtTime(VOLUME * 0.3, audio.currentTime + 0.5)
  gain.gain.linearRampToValueAtTime(0, audio.currentTime + 2)
  source.start()
  source.stop(audio.currentTime + 2)
}

const powerUp: Sound = (audio, gain) => {
  const source = audio.createOscillator()
  source.type = 'sawtooth'
  source.frequency.setValueAtTime(100, audio.currentTime)
  // From 100 to 800 Hz is three octaves up in half a second.
  source.frequency.exponentialRampToValueAtTime(800, audio.currentTime + 0.5)
  source.connect(gain)
  gain.gain.setValueAtTime(VOLUME, audio.currentTime)
  gain.gain.exponentialRampToValueAtTime(0.01, audio.currentTime + 0.5)
  source.start()
  source.stop(audio.currentTime + 0.5)
}

/** Synthesised sounds: silent unless enabled, and on devices without an audio output. */
export function useLoadingSounds(enabled: boolean) {
  const output = useRef<AudioContext | null>(null)

  useEffect(() => {
    if (!enabled || !window.AudioContext) return
    const audio = new AudioContext()
    output.current = audio
    return () => {
      output.current = null
      audio.close()
    }
  }, [enabled])

  // The empty dependencies keep the returned object the same when `enabled` changes;
  // `LoadingScreen` has it as an effect dependency and would start over with a new one.
  return useMemo(() => {
    const play = (sound: Sound) => () => {
      const audio = output.current
      if (!audio) return
      // Each playing gets a gain of its own, so the volume curves of overlapping sounds don't
      // disturb one another.
      const gain = audio.createGain()
      gain.connect(audio.destination)
      sound(audio, gain)
    }
    return { playSpark: play(spark), playHum: play(hum), playPowerUp: play(powerUp) }
  }, [])
}
