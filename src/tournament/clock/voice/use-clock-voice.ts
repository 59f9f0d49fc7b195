import type { Announcement } from '../engine/clock-state.ts'
import { useVoiceAnnouncements } from './use-voice-announcements.ts'

/** So that the answer to a command is spoken before the announcement that the command leads to. */
const WAIT_MS = 300
/** Of several windows the first one speaks, and that should be one in view. */
const HIDDEN_WAIT_MS = 600

/** What a tournament's clock needs for being heard. */
export function useClockVoice(tournamentId: string | undefined) {
  const announcer = useVoiceAnnouncements({ tournamentId })

  function speak(announcement: Announcement) {
    switch (announcement.kind) {
      case 'time warning':
        return announcer.announceTimeWarning(announcement.seconds, announcement.isBreak)
      case 'level start':
        return announcer.announceLevelStart(announcement.level)
      case 'break start':
        return announcer.announceBreakStart(announcement.minutes, announcement.level)
      case 'break end':
        return announcer.announceBreakEnd()
    }
  }

  return {
    ownWarnings: announcer.ownWarnings,
    onAnnounce(announcement: Announcement) {
      setTimeout(() => speak(announcement), document.hidden ? HIDDEN_WAIT_MS : WAIT_MS)
    },
  }
}
