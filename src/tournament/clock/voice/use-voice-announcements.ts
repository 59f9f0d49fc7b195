/*
 * Builds the hall's announcements and passes them to `speak` with the account's current settings.
 * Settings and warnings come from queries and are copied into a ref on each render; the memoized
 * functions read that ref when called. Most of them only choose a text and, where several windows
 * may say the same, a subject, then go through `playAnnouncement`, which checks the switches and
 * catches failures.
 */
import { useEffect, useMemo, useRef } from 'react'
import { useSounds } from '@/core/device/tones.ts'
import { createLogger } from '@/core/logger.ts'
import {
  BREAK_END_TEXT,
  breakStartText,
  chipCountText,
  eliminationText,
  levelStartText,
  nextLevelText,
  type OwnWarning,
  tellOfBreak,
  timeWarningText,
} from '../announcements.ts'
import type { ClockLevel } from '../clock.ts'
import { speak } from './announce.ts'
import { useVoiceSettings, useVoiceTimeIntervals } from './queries.ts'
import { renderAnnouncement } from './requests.ts'
import { DEFAULT_VOICE_SETTINGS } from './settings.ts'
import { wakeVoice } from './sound.ts'
import { type Occasion, stopSpeaking } from './speaker.ts'

const log = createLogger('VoiceAnnouncements')

/**
 * One shared array, so that `ownWarnings` keeps its identity while the intervals are not loaded.
 */
const NO_WARNINGS: OwnWarning[] = []

interface Announcer {
  enabled?: boolean
  /** Whose clock is announced. */
  tournamentId?: string
}

/**
 * Speaks to the hall as the account's settings want it. The functions stay the same; each ends when it has
 * been said, and never throws.
 */
export function useVoiceAnnouncements({ enabled = true, tournamentId }: Announcer = {}) {
  const { data: settings = DEFAULT_VOICE_SETTINGS } = useVoiceSettings()
  const { data: intervals } = useVoiceTimeIntervals()
  const ownWarnings = useMemo(() => intervals?.filter((one) => one.is_active) ?? NO_WARNINGS, [intervals])
  const latest = useRef({ enabled, tournamentId, settings, ownWarnings })
  // Renewed on every render, because the functions below are created once and would otherwise keep
  // the first render's settings.
  latest.current = { enabled, tournamentId, settings, ownWarnings }
  const isHeard = enabled && settings.voice_enabled
  useSounds(isHeard)
  useEffect(() => {
    if (!isHeard) return
    // Capturing lets this run even when a handler further down stops the click. `once` removes it
    // after the first click; the cleanup must pass the same capture flag to find it.
    window.addEventListener('click', wakeVoice, { capture: true, once: true })
    return () => window.removeEventListener('click', wakeVoice, true)
  }, [isHeard])

  const announcements = useMemo(() => {
    async function playAnnouncement(text: string, occasion?: Occasion) {
      const { enabled, settings } = latest.current
      // Checked at the time of the call, so switching the voice off also silences functions handed
      // out earlier.
      if (!enabled || !settings.voice_enabled) return
      const { elevenlabs_voice: voice, voice_language: language, volume_level } = settings
      // The setting counts to 100 and the request to 1: the default 80 is sent as 0.8.
      const render = () => renderAnnouncement({ text, voice, language, volume: volume_level / 100 })
      const usesService = settings.voice_provider === 'elevenlabs'
      try {
        // With another provider the spread adds nothing, and `speak` gets no `render`.
        await speak({ text, ...(usesService && { render }) }, settings, occasion)
      } catch (error) {
        log.warn('not announced:', error)
      }
    }

    // Tells the speaker which moment is meant: for a tournament `t`, 'level 5' gives 't level 5',
    // and a second sentence with that subject is dropped if it was asked for within three seconds
    // of the first.
    const subject = (moment: string) => `${latest.current.tournamentId} ${moment}`

    return {
      playAnnouncement,
      async announceTimeWarning(seconds: number, isBreak = false) {
        const { settings, ownWarnings } = latest.current
        // The director's own words are about levels.
        const text = timeWarningText(seconds, settings.warning_intervals, isBreak ? [] : ownWarnings)
        // An empty text means that no warning is due at this second, and nothing is queued.
        if (text)
          await playAnnouncement(isBreak ? tellOfBreak(text) : text, {
            subject: subject(`${seconds} seconds left`),
            isPassing: true,
          })
      },
      /** Ten seconds before a level ends; says more than the warning then due, and takes its place. */
      announceNextLevel: (next: ClockLevel | undefined) =>
        playAnnouncement(nextLevelText(next), { subject: subject('10 seconds left'), isPassing: true }),
      // This and the break start share the form 'level N' with `useSpokenChanges`, so the clock
      // and that hook don't both announce one change. The wording must stay equal in all three.
      announceLevelStart: (level: ClockLevel) =>
        playAnnouncement(levelStartText(level), { subject: subject(`level ${level.level}`) }),
      announceBreakStart: (minutes: number, level: number) =>
        playAnnouncement(breakStartText(minutes), { subject: subject(`level ${level}`) }),
      // Has no subject, so it is not held back as a repetition.
      announceBreakEnd: () => playAnnouncement(BREAK_END_TEXT),
      announcePlayerElimination: (name: string, place: number) =>
        playAnnouncement(eliminationText(name, place)),
      announceChipCount: (totalChips: number, averageStack: number) =>
        playAnnouncement(chipCountText(totalChips, averageStack)),
      stopAnnouncement: stopSpeaking,
    }
  }, [])

  return { ...announcements, settings, ownWarnings }
}
