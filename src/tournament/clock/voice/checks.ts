/*
 * Defines the checks of the voice features, each with its labels and a run that gives a success
 * text or throws. A run gets the chosen tournament, the announcer and a way to listen, and uses
 * what it needs of them. Speech made here directly goes through speakAfterOthers, so it waits its
 * turn. A check without pauseMs is meant to be started by hand only, so a pause of 0 differs from
 * none.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { playSpeech } from '@/core/device/tones.ts'
import { failureText, Refused, unwrap } from '@/core/writing/write.ts'
import { type Heard, NoMicrophone } from './listening.ts'
import { renderAnnouncement, understandCommand } from './requests.ts'
import { speakInBrowser } from './sound.ts'
import { speakAfterOthers } from './speaker.ts'
import type { useVoiceAnnouncements } from './use-voice-announcements.ts'

interface CheckedVoice {
  tournament: Tables<'tournaments'> | undefined
  announcer: ReturnType<typeof useVoiceAnnouncements>
  listen: () => Promise<Heard | undefined>
}

export interface Check {
  /** In the list of results. */
  name: string
  /**
   * The label of the button that starts this check alone.
   */
  button: string
  /** Gives what to say about the success. */
  run: (voice: CheckedVoice) => Promise<string>
  /** Before the reason of a failure. */
  failed?: string
  /** How long to wait after it when all are run; without it, the check needs a person and is left out. */
  pauseMs?: number
}

/**
 * On the scale from 0 to 1 that playback takes, unlike volume_level in the settings, which is
 * divided by 100 first.
 */
const VOLUME = 0.8
const BROWSER_TEXT =
  'Тестирование встроенного синтеза речи браузера. Система резервного озвучивания работает.'
const SERVICE_TEXT = 'Тестирование ElevenLabs TTS. Если вы слышите этот голос, система работает корректно.'
const SAMPLE_LEVEL = { level: 5, small_blind: 100, big_blind: 200, ante: 25, duration: 1200, is_break: false }

/**
 * Turns a missing tournament into a refusal that can be shown, before any request is made.
 */
function idOf(tournament: CheckedVoice['tournament']): string {
  if (!tournament) throw new Refused('Турнир не выбран')
  return tournament.id
}

/**
 * Never returns, so it can stand in a catch without changing the type of what was heard. It words
 * a missing microphone differently from any other failure of recognition.
 */
function describeDeafness(error: unknown): never {
  throw new Refused(
    error instanceof NoMicrophone
      ? `Ошибка доступа к микрофону: ${error.message}`
      : `Ошибка распознавания: ${failureText(error)}`,
  )
}

/** Tests each part of speaking and listening by itself. No command is carried out. */
export const CHECKS: Check[] = [
  {
    name: 'Browser TTS',
    button: 'Браузерный TTS',
    async run() {
      // Calls the browser's voice directly, so the settings and the speech service play no part in
      // the result.
      await speakAfterOthers((cut) => speakInBrowser(BROWSER_TEXT, { volume: VOLUME, rate: 0.9 }, cut))
      return 'Браузерный TTS работает корректно'
    },
    failed: 'Ошибка браузерного TTS',
    pauseMs: 1000,
  },
  {
    name: 'ElevenLabs TTS',
    button: 'ElevenLabs TTS',
    async run() {
      const request = { text: SERVICE_TEXT, voice: 'Aria', volume: VOLUME, language: 'ru' }
      const { audioContent, browser_speech } = await renderAnnouncement(request)
      // Looked at before the audio: this reply means that the service isn't connected, which tells
      // more than that the audio is lacking.
      if (browser_speech) throw new Refused('Служба речи не подключена, объявления произносит браузер')
      if (!audioContent) throw new Refused('Нет аудио контента в ответе')
      await speakAfterOthers((cut) => playSpeech(audioContent, VOLUME, cut))
      return 'ElevenLabs TTS работает корректно'
    },
    failed: 'Ошибка ElevenLabs',
    pauseMs: 2000,
  },
  {
    name: 'Voice Announcements',
    button: 'Объявления',
    // Starts the time warning, and the level start 2000 ms later, without waiting for either to be
    // spoken. The pause of 3000 ms outlasts that delay, so the second call is made before the next
    // check begins.
    async run({ announcer }) {
      announcer.announceTimeWarning(2)
      setTimeout(() => announcer.announceLevelStart(SAMPLE_LEVEL), 2000)
      return 'Голосовые объявления работают корректно'
    },
    pauseMs: 3000,
  },
  {
    name: 'Speech Recognition',
    button: 'Распознавание',
    async run({ listen }) {
      // listen may give undefined as well as an empty text, and both count as nothing recognized.
      const heard = await listen().catch(describeDeafness)
      if (!heard?.text) throw new Refused('Текст не был распознан')
      return `Распознанный текст: "${heard.text}"`
    },
  },
  {
    name: 'Voice Assistant',
    button: 'Ассистент',
    async run({ tournament }) {
      // The answer must both succeed and name a recognized command; success alone isn't enough
      // here.
      const answer = await understandCommand('показать статистику турнира', idOf(tournament))
      if (!answer.success || !answer.command_recognized) throw new Refused('Команда не была распознана')
      return `Команда выполнена: ${answer.response_text}`
    },
    failed: 'Ошибка ассистента',
    pauseMs: 1000,
  },
  {
    name: 'Tournament Integration',
    button: 'Интеграция',
    async run({ tournament }) {
      const id = idOf(tournament)
      // Asks for exactly one row, so a tournament that can't be read is an error and not an empty
      // list. The assistant is asked only after that.
      await unwrap(backendClient.from('tournaments').select('id').eq('id', id).single())
      const { success } = await understandCommand('запустить турнир', id)
      if (!success) throw new Refused('Ассистент не ответил')
      return 'Интеграция с турнирным директором работает'
    },
    failed: 'Ошибка интеграции',
    pauseMs: 0,
  },
]
