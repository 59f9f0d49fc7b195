import { useEffect, useState } from 'react'
import { loadRecording, playRecording, playTones, useSounds } from '@/core/device/tones.ts'
import { DEFAULT_POKER_PREFERENCES, loadPokerPreferences } from './preferences.ts'

const POKER_SOUNDS = {
  deal: { file: '/sounds/card-deal.mp3', volume: 0.35, rate: 1.3 },
  cardFlip: { file: '/sounds/card-flip.mp3', volume: 0.4, rate: 1 },
  shuffle: { file: '/sounds/card-shuffle.mp3', volume: 0.3, rate: 1 },
  check: { file: '/sounds/check.mp3', volume: 0.5, rate: 1 },
  fold: { file: '/sounds/fold.mp3', volume: 0.4, rate: 1 },
  chip: { file: '/sounds/chip-bet.mp3', volume: 0.5, rate: 1 },
  allIn: { file: '/sounds/chip-allin.mp3', volume: 0.6, rate: 1 },
}

/** Milliseconds before the same sound may begin again; a beep of another pitch may begin at once. */
const SOUND_THROTTLE_MS = { deal: 80, chip: 100, timerBeep: 400, default: 50 }

/** The chosen volume over the one for which the sounds are mixed. */
const loudness = () => loadPokerPreferences().soundVolume / DEFAULT_POKER_PREFERENCES.soundVolume

const SECOND_TONE_MS = 150

/** The sounds that one screen plays. */
function createPokerSounds() {
  let isEnabled = true
  const lastPlays = new Map<string, number>()

  const mayPlay = (key: string, throttle: number) => {
    const now = performance.now()
    if (!isEnabled || now - (lastPlays.get(key) ?? Number.NEGATIVE_INFINITY) < throttle) return false
    lastPlays.set(key, now)
    return true
  }

  const play = (key: keyof typeof POKER_SOUNDS, volume = POKER_SOUNDS[key].volume) => {
    const { file, rate } = POKER_SOUNDS[key]
    const throttle = key === 'deal' || key === 'chip' ? SOUND_THROTTLE_MS[key] : SOUND_THROTTLE_MS.default
    if (mayPlay(key, throttle)) playRecording(file, { volume: volume * loudness(), rate })
  }

  const beep = (frequency: number, seconds: number, level: number) => {
    if (!mayPlay(`timerBeep_${frequency}`, SOUND_THROTTLE_MS.timerBeep)) return
    playTones([{ frequency, start: 0, length: seconds * 1000, gain: level * loudness(), shape: 'strike' }])
  }

  return {
    playFold: () => play('fold'),
    playCheck: () => play('check'),
    playCall: () => play('chip'),
    playBet: () => play('chip'),
    playRaise: () => play('chip', 0.55),
    playAllIn: () => play('allIn'),
    playDeal: () => play('deal'),
    playCardFlip: () => play('cardFlip'),
    playShuffle: () => play('shuffle'),
    playChipSingle: () => play('chip', 0.3),
    playChipStack: () => play('chip', 0.5),
    playChipSlide: () => play('chip', 0.4),

    playMyTurn() {
      beep(800, 0.1, 0.3)
      setTimeout(() => beep(1000, 0.15, 0.3), SECOND_TONE_MS)
    },
    playTimerWarning: () => beep(600, 0.15, 0.25),
    playTimerCritical: () => beep(400, 0.2, 0.35),
    playTimerExpired: () => beep(300, 0.3, 0.4),
    setEnabled(next: boolean) {
      isEnabled = next
    },
  }
}

export type PokerSounds = ReturnType<typeof createPokerSounds>

/** The sounds of this component; they stop when it is removed. */
export function usePokerSounds(): PokerSounds {
  const [sounds] = useState(createPokerSounds)
  useEffect(() => {
    sounds.setEnabled(true)
    // Without a connection the table is silent; a sound that is played asks for its file again.
    for (const { file } of Object.values(POKER_SOUNDS)) loadRecording(file).catch(() => {})
    return () => sounds.setEnabled(false)
  }, [sounds])
  useSounds()
  return sounds
}
