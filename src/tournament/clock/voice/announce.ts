import { playSpeech } from '@/core/device/tones.ts'
import { createLogger } from '@/core/logger.ts'
import type { SpeechReply } from './requests.ts'
import type { VoiceSettings } from './settings.ts'
import { speakInBrowser } from './sound.ts'
import { type Occasion, speakAfterOthers } from './speaker.ts'

const log = createLogger('VoiceAnnouncements')

interface Speech {
  text: string
  /** Asks the speech service for its voice; without it the browser speaks. */
  render?: () => Promise<SpeechReply>
  /** Of the browser's voice. */
  pitch?: number
}

/** Says something aloud as the settings want it. Ends with the last word; an error means that nobody heard it. */
export async function speak({ text, render, pitch }: Speech, settings: VoiceSettings, occasion?: Occasion) {
  const volume = settings.volume_level / 100
  // Asked for at once, so that the voice is there when the others have finished.
  const rendered = render?.().catch((error) => {
    log.warn('ElevenLabs TTS error:', error)
    return null
  })
  await speakAfterOthers(async (cut) => {
    const audio = (await rendered)?.audioContent
    if (cut.aborted) return
    if (audio) {
      try {
        return await playSpeech(audio, volume, cut)
      } catch (error) {
        log.warn('Failed to play voice announcement:', error)
      }
    }
    if (render && !settings.browser_tts_fallback) throw new Error('the speech service gave no voice')
    const { voice_language: language, voice_speed: rate } = settings
    await speakInBrowser(text, { language, volume, rate, pitch }, cut)
  }, occasion)
}
