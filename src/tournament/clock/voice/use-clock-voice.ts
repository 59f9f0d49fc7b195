import type { Announcement } from '../engine/clock-state.ts'
import { useVoiceAnnouncements } from './use-voice-announcements.ts'

/** So that the answer to a command is spoken before the announcement that the command leads to. */
const WAIT_MS = 300
/** Of several windows the first one speaks, and that should be one in view. */
const HIDDEN_WAIT_MS = 600

/** What a tournament's clock needs for being heard. */
export function useClockVoice(tournamentId: string | undefined) {
  const { ownWarnings, announceTimeWarning, announceLevelStart, announceBreakStart } = useVoiceAnnouncements({
    tournamentId,
  })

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
