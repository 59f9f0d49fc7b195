/*
 * Records or recognizes one spoken command and gives its text. findListener tells who can do it,
 * and its answer is then passed to hear. The service path records the microphone to the end and
 * sends the whole recording; the browser path lets the browser's recognition listen by itself.
 * Both end at the time limit or when the stop signal comes, whichever is first.
 */
import { Refused } from '@/core/writing/write.ts'
import { recognizeSpeech } from './requests.ts'

/** Who turns speech into text: the speech service, the browser, or nobody. */
export type Listener = 'service' | 'browser' | 'none'

interface Recognition extends EventTarget {
  lang: string
  onstart: (() => void) | null
  onend: (() => void) | null
  onresult: ((event: SpeechRecognitionEvent) => void) | null
  onerror: ((event: SpeechRecognitionErrorEvent) => void) | null
  start(): void
  stop(): void
}

type RecognitionType = new () => Recognition

/** Browsers that have it at all still call it by their own name. */
const { SpeechRecognition, webkitSpeechRecognition } = window as {
  SpeechRecognition?: RecognitionType
  webkitSpeechRecognition?: RecognitionType
}
/**
 * Undefined in a browser that has neither, which findListener reports as 'none'.
 */
const BrowserRecognition = SpeechRecognition ?? webkitSpeechRecognition

/**
 * The service has precedence; the browser is considered only when the reply says browser_speech.
 */
export async function findListener(): Promise<Listener> {
  const { browser_speech } = await recognizeSpeech('')
  if (!browser_speech) return 'service'
  return BrowserRecognition ? 'browser' : 'none'
}

/** The microphone can't be had; the message says why. */
export class NoMicrophone extends Error {}

/**
 * By the name of the browser's error. Any other name falls back to the error's own message.
 */
const REASONS: Record<string, string> = {
  NotAllowedError: 'доступ запрещён в браузере',
  NotFoundError: 'микрофон не найден',
  NotReadableError: 'микрофон занят другой программой',
}

async function openMicrophone(): Promise<MediaStream> {
  // Browsers leave mediaDevices out on pages without a secure connection, so calling it there
  // would end in a plain TypeError.
  if (!navigator.mediaDevices) throw new NoMicrophone('браузер даёт его только по адресу https')
  try {
    const audio = { sampleRate: 16_000, channelCount: 1, echoCancellation: true, noiseSuppression: true }
    return await navigator.mediaDevices.getUserMedia({ audio })
  } catch (error) {
    const { name, message } = error as DOMException
    throw new NoMicrophone(REASONS[name] ?? message)
  }
}

export interface Listening {
  /** Listening ends after this long. */
  limitMs: number
  /** Ends the listening; what was heard until then counts. */
  stop: AbortSignal
  onListening: () => void
  /** Nothing more is recorded; the text is on its way. */
  onRecorded?: () => void
}

/**
 * Resolves at the limit or at the signal and never rejects, so stopping early isn't an error.
 */
const untilEnd = ({ limitMs, stop }: Listening) =>
  new Promise<void>((resolve) => {
    const limit = setTimeout(resolve, limitMs)
    const end = () => {
      clearTimeout(limit)
      resolve()
    }
    // A signal that is already aborted sends no further event, so waiting for one would last until
    // the limit.
    if (stop.aborted) end()
    else stop.addEventListener('abort', end)
  })

const RECORDING = 'audio/webm;codecs=opus'

async function record(listening: Listening): Promise<Blob> {
  const stream = await openMicrophone()
  try {
    // Without support for this format the browser picks its own.
    const mimeType = MediaRecorder.isTypeSupported(RECORDING) ? RECORDING : undefined
    const recorder = new MediaRecorder(stream, { mimeType })
    const chunks: Blob[] = []
    recorder.ondataavailable = ({ data }) => chunks.push(data)
    // Set up before stop is called. The recorder hands over its last data before the stop event,
    // so the chunks are complete once this resolves.
    const stopped = new Promise((resolve) => {
      recorder.onstop = resolve
    })
    recorder.start()
    listening.onListening()
    await untilEnd(listening)
    recorder.stop()
    await stopped
    return new Blob(chunks)
  } finally {
    // Done after a failure too, or the browser would keep the microphone open.
    for (const track of stream.getTracks()) track.stop()
  }
}

const toBase64 = (blob: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    // Cuts the prefix of the data URL up to the first comma: 'data:audio/webm;base64,AAAA' becomes
    // 'AAAA'.
    reader.onload = () => resolve(String(reader.result).replace(/^.*?,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })

export interface Heard {
  text: string
  /** 0 to 1; unknown without it. */
  confidence?: number
}

async function hearByService(listening: Listening): Promise<Heard> {
  const recording = await record(listening)
  listening.onRecorded?.()
  const { text = '', browser_speech } = await recognizeSpeech(await toBase64(recording))
  // The service can drop out after findListener chose it. The recording can't be given to the
  // browser's recognition, so the command has to be spoken again.
  if (browser_speech) throw new Refused('Служба распознавания не отвечает. Повторите команду через минуту')
  return { text: text.trim() }
}

function hearInBrowser(listening: Listening): Promise<Heard> {
  // Thrown directly and not as a rejection; hear is async and turns it into one.
  if (!BrowserRecognition) throw new Refused('Этот браузер не распознаёт речь')
  const recognition = new BrowserRecognition()
  recognition.lang = 'ru-RU'
  return new Promise((resolve, reject) => {
    let heard: Heard = { text: '' }
    recognition.onstart = listening.onListening
    recognition.onresult = ({ results }) => {
      const best = results[0]?.[0]
      // A confidence of 0 becomes undefined, which stands for unknown.
      if (best) heard = { text: best.transcript.trim(), confidence: best.confidence || undefined }
    }
    // Silence and an abort aren't failures: they fall through to onend, which gives what was
    // heard, perhaps an empty text. After a rejection, the resolve in onend has no effect.
    recognition.onerror = ({ error }) => {
      if (error === 'not-allowed') reject(new NoMicrophone(REASONS.NotAllowedError))
      else if (error === 'audio-capture') reject(new NoMicrophone(REASONS.NotFoundError))
      else if (error !== 'no-speech' && error !== 'aborted')
        reject(new Refused('Служба распознавания браузера не отвечает'))
    }
    recognition.onend = () => resolve(heard)
    recognition.start()
    // stop, unlike abort, still lets the browser give a result for what it has heard, and onend
    // comes after that.
    untilEnd(listening).then(() => recognition.stop())
  })
}

/** Listens for one command and gives its text, empty when nothing was said. */
export const hear = async (by: Listener, listening: Listening) =>
  by === 'service' ? hearByService(listening) : hearInBrowser(listening)
