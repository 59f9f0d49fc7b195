import type { Caller } from '../client.ts'
import { hasLeft } from '../quotas.ts'

/** The speech service's voices by the names that the settings offer. */
const voices: Record<string, string> = {
  Aria: '9BWtsMINqrJLrRacOk9x',
  Roger: 'CwhRBWXzGAHq8TQ4Fs17',
  Sarah: 'EXAVITQu4vr4xnSDxMaL',
  George: 'JBFqnCBsd6RMkjVDRZzb',
  Charlotte: 'XB0fDUnXU5powFXDhCwa',
}
const STANDARD_VOICE = 'Aria'

/** What is said to a hall, or by a director. */
export const LONGEST_SPEECH = 1000

/**
 * The service is paid for, and whoever founds a club is a director: so a day has room for several busy evenings, of
 * letters to speak and of bytes to listen to.
 */
const MOST = { speak: { most: 60_000, together: 3 }, listen: { most: 50_000_000, together: 3 } }

/** Without a key, or beyond the day's share, the browser speaks and listens itself: answers then carry this mark. */
export const BROWSER_SPEECH = { browser_speech: true }
export const hasSpeech = async (caller: Caller, what: keyof typeof MOST, amount: number) =>
  Boolean(process.env.ELEVENLABS_API_KEY) && hasLeft(caller, what, MOST[what], amount)

async function ask(path: string, body: string | FormData): Promise<Response> {
  const answer = await fetch(`https://api.elevenlabs.io/v1/${path}`, {
    method: 'POST',
    headers: {
      'xi-api-key': process.env.ELEVENLABS_API_KEY ?? '',
      ...(typeof body === 'string' && { 'content-type': 'application/json' }),
    },
    body,
    signal: AbortSignal.timeout(20_000),
  })
  if (!answer.ok) throw new Error(`The speech service answered ${answer.status}: ${await answer.text()}`)
  return answer
}

/** The text as MP3 in base64. `voice` is a name from the settings or the service's own id. */
export async function speak(text: string, voice: string): Promise<string> {
  const id = voices[voice] ?? (/^\w{20}$/.test(voice) ? voice : voices[STANDARD_VOICE])
  const answer = await ask(
    `text-to-speech/${id}`,
    JSON.stringify({ text, model_id: 'eleven_multilingual_v2' }),
  )
  return Buffer.from(await answer.arrayBuffer()).toString('base64')
}

/** What was said in Russian; empty when nothing was. */
export async function recognize(audio: Buffer): Promise<string> {
  const form = new FormData()
  form.set('model_id', 'scribe_v1')
  form.set('language_code', 'rus')
  form.set('file', new Blob([new Uint8Array(audio)], { type: 'audio/webm' }), 'command.webm')
  const { text = '' } = (await (await ask('speech-to-text', form)).json()) as { text?: string }
  return text.trim()
}
