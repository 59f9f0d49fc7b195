import type { Announcement } from '../engine/clock-state.ts'
import { useVoiceAnnouncements } from './use-voice-announcements.ts'

/** The answer to a command comes before what the command leads to. */
const WAIT_MS = 300
/** Of several windows, one in view speaks. */
const HIDDEN_WAIT_MS = 600

/** What a tournament's clock needs for being heard. */
export function useClockVoice() {
  const { ownWarnings, announceTimeWarning, announceLevelStart, announceBreakStart } = useVoiceAnnouncements()

  function speak(announcement: Announcement) {
    switch (announcement.kind) {
      case 'time warning':
        return announceTimeWarning(announcement.seconds)
      case 'level start':
        return announceLevelStart(announcement.level)
      case 'break start':
        return announceBreakStart(announcement.minutes, announcement.level)
    }
  }

  return {
    ownWarnings,
    onAnnounce(announcement: Announcement) {
      setTimeout(() => speak(announcement), document.hidden ? HIDDEN_WAIT_MS : WAIT_MS)
    },
  }
}
