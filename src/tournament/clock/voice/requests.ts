import { callFunction } from '@/core/backend/call-function.ts'

/** What a function says when the backend has no speech service: the browser speaks and listens itself. */
interface MaySpeak {
  browser_speech?: boolean
}

export interface SpeechReply extends MaySpeak {
  /** MP3 as base64. */
  audioContent?: string
}

/** Nobody waits longer for a voice; and a command must not take effect when it is long forgotten. */
const LIMIT_MS = 6000
const RECOGNITION_LIMIT_MS = 20_000

const call = <T extends object>(name: string, body: object, limitMs = LIMIT_MS) =>
  callFunction<T>(name, body, { limitMs })

interface Announcement {
  text: string
  voice: string
  /** 0 to 1. */
  volume: number
  language: string
}

export const renderAnnouncement = (announcement: Announcement) =>
  call<SpeechReply>('voice-announcement', announcement)

/** `voice` is one of the speech service's own ids. */
export const renderAnswer = (text: string, voice: string, tournamentId: string | undefined) =>
  call<SpeechReply>('voice-assistant', { action: 'speak', text, voice, tournament_id: tournamentId })

/** What a command says besides its name. */
export interface ActionDetails {
  minutes?: number
  /** Minutes. */
  duration?: number
  level?: number
  message?: string
  /** The clock is to run afterwards, whether it does now or not. */
  starts?: boolean
  /** Of the end of a tournament: it is asked about only where that isn't plain. */
  isDecided?: boolean
}

export interface Understood {
  success?: boolean
  command_recognized?: boolean
  response_text?: string
  action_result?: ActionDetails & { action?: string }
  /** What seems to be wanted. It is done when the same is sent again as `isMeant`. */
  asked_deed?: string
  /** The answer asks how many minutes are meant. */
  asks_amount?: boolean
}

interface Context {
  isMeant: boolean
  /** The command whose minutes these may be. */
  before: string
}

export const understandCommand = (text: string, tournamentId: string, context?: Context) =>
  call<Understood>('voice-assistant', {
    action: 'process_command',
    text,
    tournament_id: tournamentId,
    is_meant: context?.isMeant,
    before: context?.before,
  })

/** `audio` is a recording as base64; an empty one tells who has to listen. */
export const recognizeSpeech = (audio: string) =>
  call<MaySpeak & { text?: string }>('voice-to-text', { audio }, RECOGNITION_LIMIT_MS)
